/*
 * Strengthens dark friends, weakens light enemies and darkens some tiles, all within Const.range
 * of the caster. The three steps run one after another, each in its own group, on one cached set
 * of tiles. The strength of both modifiers is fixed before the first step, from the ability level
 * and the caster's health at that moment.
 */
namespace KalnBattle;

/// <summary>Can be used by a wounded caster. It strengthens friends of darkness and weakens enemies of light, twice as much when the caster is close to death.</summary>
public sealed class HornOfDespairAbility() : AActiveAbility(
    new(
        true, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterMatchesDynamicRule | TargetingRule.AddCaster),
    AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Constant(Const.range));
    public TargetsSelector FriendlyDarkUnits(ITargetsSelector tiles) => DSL.UnitsWithAffinity(DSL.Friends(DSL.Caster, tiles), UnitAffinity.Black);
    public TargetsSelector EnemyLightUnits(ITargetsSelector tiles) => DSL.UnitsWithAffinity(DSL.Enemies(DSL.Caster, tiles), UnitAffinity.White);

    /// <summary>
    /// A caster that lacks no health is refused; a single missing point is enough.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        caster.GetStat(StatType.Health, StatPart.Missing) == 0 ? TargetingRule.CasterMatchesDynamicRule : TargetingRule.None;

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.IsEnemy(caster, State) && target.HasAffinity(UnitAffinity.White) || target.IsFriend(caster, State) && target.HasAffinity(UnitAffinity.Black)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The limit is inclusive: with Const.hpPct at 30, a caster at 30 percent gets the factor
        // 2, and one at 31 percent gets 1. A bonus of 5 then becomes 10, and a reduction of 5
        // becomes -10.
        int despair = Config.GetNumberConstant(Const.hpPct) >= entities.Caster.GetStat(StatType.Health, StatPart.CurrentPct) ? 2 : 1;
        var bonus = DSL.Get(Config.GetVariableForLevel(Var.extraDmg, abilityState) * despair);
        var malus = DSL.Get(-Config.GetVariableForLevel(Var.dmgReduction, abilityState) * despair);
        var tiles = DSL.Cache(TilesInRange());
        Run(
            GroupType.HornOfDespair_DarkUnits,
            DSL.AddStaticStatModifierEffect(FriendlyDarkUnits(tiles), EffectType.HornOfDespair_ExtraDmg, StatType.Attack, bonus, 3));
        Run(
            GroupType.HornOfDespair_LightUnits,
            DSL.AddStaticStatModifierEffect(EnemyLightUnits(tiles), EffectType.HornOfDespair_DmgReduction, StatType.Attack, malus, 2));
        // The random pick is resolved here into a fixed list, so Foreach goes through the same
        // tiles that were drawn.
        var darkened = DSL.PickRandomly(tiles, Constant(Const.nrOfTiles)).Select(entities);
        Run(
            GroupType.HornOfDespair_Darkness,
            DSL.Foreach(DSL.Get(darkened), tile => DSL.AddEffect(EffectType.Darkness, AbilityStateReference, tile)));

        // Wraps a step in a group of the given type and executes it at once, so a step is finished
        // before the next one is built.
        void Run(GroupType groupType, AbilityBehaviour step) => Execute(DSL.Group(step, DSL.None(), groupType), entities);
    }
}
