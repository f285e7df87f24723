namespace KalnBattle;

/// <summary>A part of a worm's ability. It knows at how much health its victims are eaten, for the computer.</summary>
public sealed class WormAttackAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int Dmg(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public int DevourHpPct(AbilityState abilityState) => Config.GetVariableForLevel(Var.hpPct, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(Dmg(abilityState)), AbilityType);
}
