namespace KalnBattle;

/// <summary>Jumps to an enemy next to the one that it has just hit, and may come back.</summary>
public sealed class CursedArrowAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    public TargetsSelector AdjacentEnemiesOfUnit(TargetsSelector unit) => DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(unit, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.ChainAbilityDamage(
        DSL.Target, hit => AdjacentEnemiesOfUnit(DSL.Last(hit)), Variable(Var.maxNrOfJumps, abilityState), DmgDamage(abilityState), AbilityType,
        damageType: DamageType.Magical, chainOptions: new() { CanRepeatTarget = true, SelectNextTargetBeforeExecutingTheLast = true });
}
