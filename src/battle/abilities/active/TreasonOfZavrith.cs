/*
 * Chooses a destination first and does nothing when the board has no free tile. Otherwise one
 * sequence counts the use for this target, flies the target away and clones it onto the tile it
 * has left. The target is untargetable for the length of the move.
 */
namespace KalnBattle;

/// <summary>Moves an enemy hero away, into the firestorm if there is one, and leaves a weaker copy that fights for the caster.</summary>
public sealed class TreasonOfZavrithAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy | TargetingRule.TargetHas1Tiles | TargetingRule.TargetIsHero),
    AbilityAttackType.Others)
{
    private const int Distance = 3;

    private readonly EffectType[] _fireStormEffects =
        [EffectType.ZavrithsFirestormFirstCircle, EffectType.ZavrithsFirestormSecondCircle, EffectType.ZavrithsFirestormThirdCircle];

    /// <summary>
    /// A missing target passes, since null is not false. A target that can't move is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.CanMove() != false ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Selected once and kept as an entity, because the search is random and a second
        // evaluation could give another tile.
        if (GetDestination().SelectFirst(entities) is not { } destination) return;
        var id = DSL.EntityId(DSL.Target);
        // A share of the maximum, not of the current health: at 30 percent, a hero with 200 of
        // 1000 health yields a copy with 300 of 300.
        var health = DSL.PercentageOf(DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Maximum), Variable(Var.hpPct, abilityState));
        // The clone is placed on the target's previous tile, so the move has to come before it.
        Execute(
            DSL.SetPersistentData(AbilityType, DSL.Actor, id, DSL.Sum(DSL.GetPersistentData(AbilityType, DSL.Actor, id), DSL.One))
            + DSL.AddEffect(EffectType.Untargetable, AbilityStateReference, DSL.Owner, DSL.Target)
            + DSL.MoveUnit(DSL.Target, DSL.Get(destination), new() { OverridePathfinderType = PathfinderType.Fly })
            + DSL.RemoveEffect(DSL.Target, EffectType.Untargetable)
            + DSL.Clone(DSL.Owner, DSL.Target, DSL.CanAddUnit(DSL.PreviousTile(DSL.Target)), new()
            {
                OverrideStatsFormulas = [new(StatType.Health, StatPart.Current, health), new(StatType.Health, StatPart.Maximum, health)],
            }),
            entities);
    }

    private TargetsSelector GetDestination()
    {
        var ring = DSL.TilesAtDistance(DSL.Target, DSL.Direct(Distance));
        return Best(DSL.CanAddUnit(ring)).Otherwise(Best(DSL.CanAddUnit(DSL.AllTiles())));

        // The free tile nearest to the ring. Among equally near ones a burning tile is preferred.
        TargetsSelector Best(TargetsSelector free)
        {
            var onFire = DSL.TriggerBoolNumber(DSL.HasAnyEffect(DSL.ActiveTarget, _fireStormEffects));
            // The last sort weighs most: distance to the ring decides, fire breaks ties, and the
            // random order settles the rest. Swapping the sorts would change the priorities.
            return DSL.First(DSL.SortByMinDistance(DSL.SortByFormula(DSL.Randomize(free), onFire), ring), 1);
        }
    }
}
