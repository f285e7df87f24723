namespace KalnBattle;

/// <summary>How a behaviour deals damage that is not a weapon's. <see cref="AbilityDamageOptions"/> tells what each option does.</summary>
public struct AbilityDamageBehaviourOptions
{
    public bool IsOutsideAttack;
    public bool ForceOverkill;
    public IDamageProfileSelector? DamageProfile;
    public IAmountFormula? Hits;
    public bool ArmorFirst;
    public TargetsSelector? OverrideKiller;
}

/// <summary>How a behaviour deals the damage of an attack. <see cref="AttackDamageOptions"/> tells what each option does.</summary>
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
