namespace KalnBattle;

/// <summary>Options for ability damage. They are explained in <see cref="AbilityDamageOptions"/>.</summary>
public struct AbilityDamageBehaviourOptions
{
    public bool IsOutsideAttack;
    public bool ForceOverkill;
    public IDamageProfileSelector? DamageProfile;
    public IAmountFormula? Hits;
    public bool ArmorFirst;
    public TargetsSelector? OverrideKiller;
}

/// <summary>Options for attack damage. They are explained in <see cref="AttackDamageOptions"/>.</summary>
public struct AttackDamageBehaviourOptions
{
    public bool IsOutsideAttack;
    public bool BypassArmor;
    public bool PreventCrit;
    public bool PreventBlock;
    public bool PreventHitModifiers;
    public bool ForceOverkill;
    public bool ForceCrit;
    public bool UseDamageSpread;
    public IAmountFormula? CappedAmountFormula;
    public ITargetsSelector? OverrideKiller;
}

public struct AttackBehaviourOptions
{
    public AbilityOrEffect SourceAbility;
}
