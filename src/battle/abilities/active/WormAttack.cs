namespace KalnBattle;

/// <summary>The attack of a worm. The computer player reads from it at how much health a worm devours its victims.</summary>
public sealed class WormAttackAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int Dmg(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);
    public int DevourHpPct(AbilityState abilityState) => Config.GetVariableForLevel(Var.hpPct, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackWithAttackDamage(DSL.Caster, DSL.Target, DSL.Direct(Dmg(abilityState)), AbilityType);
}
