/*
 * Feeds a shield from two sources within the same radius: burning tiles and enemy armor. The
 * selectors for both are shared by the caster check, which wants at least one source, and by
 * CreateBehaviour, which consumes them. Targeting only marks enemies that have armor to give; the
 * effect itself gathers its victims anew from the radius.
 */
namespace KalnBattle;

/// <summary>Turns the fires around the caster, and the armour of enemies there, into a shield for the caster.</summary>
public sealed class FlameShieldAbility() : ADeprecatedActiveAbility(
    new(
        true, TargetingRange.CustomRange(Radius), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.AddCasterIfMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Used for the targeting range and for the tiles that are searched, so that the marked enemies
    /// and the affected ones stay in step.
    /// </summary>
    private const int Radius = 2;

    private static readonly EffectType[] _fire = [EffectType.Fire];

    public int HpForArmor() => Config.GetNumberConstant(Const.hpForArmor);
    public int ArmorToSteal(AbilityState abilityState) => Config.GetVariableForLevel(Var.armorToSteal, abilityState);
    /// <summary>
    /// The centre is included, so a fire under the caster counts as well.
    /// </summary>
    public TargetsSelector TilesInRadius() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Radius);
    public TargetsSelector FireTilesInRadius() => DSL.EntitiesWithEffects(TilesInRadius(), _fire);
    public IAmountFormula FireTilesAmountInRadius() => DSL.Count(FireTilesInRadius());
    /// <summary>
    /// With three burning tiles and a hpForFire of 10 the shield gets 30; without fire it gets 0
    /// from this source.
    /// </summary>
    public IAmountFormula ShieldHpFromFire(AbilityState abilityState) => DSL.Multiply(FireTilesAmountInRadius(), Variable(Var.hpForFire, abilityState));

    public TargetsSelector EnemiesInRadiusWithArmor() => DSL.UnitsWithStatBiggerThan(
        DSL.Enemies(DSL.Caster, DSL.Units(TilesInRadius(), unique: true)), StatType.Armor, StatPart.Current, DSL.Zero);

    /// <summary>
    /// Only a target with exactly 0 armor is refused. A null target passes, since comparing null
    /// with 0 gives false.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.GetStat(StatType.Armor, StatPart.Current) == 0 ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        var entities = new AbilityEntities(caster: caster, actor: caster, casterTiles: casterTiles);
        // Either source will do: a fire without armored enemies, or an armored enemy without fire.
        return FireTilesInRadius().Count(entities) > 0 || EnemiesInRadiusWithArmor().Count(entities) > 0
            ? TargetingRule.None
            : TargetingRule.CasterMatchesDynamicRule;
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        int hpForArmor = HpForArmor();
        // The fires are removed last because the shield's size is counted from them. Stolen armor
        // is converted by the factor, so 20 armor at a hpForArmor of 2 adds 40 to the shield.
        return DSL.CreateShield(DSL.Caster, ShieldHpFromFire(abilityState), friendly: true)
            & DSL.StealArmorToShield(
                DSL.Caster, [DSL.Caster], EnemiesInRadiusWithArmor(), DSL.Direct(ArmorToSteal(abilityState)), ActiveAbilityType.FlameShield,
                armor => armor * hpForArmor)
            & DSL.RemoveEffect(FireTilesInRadius(), EffectType.Fire);
    }
}
