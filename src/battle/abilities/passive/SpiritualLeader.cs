/*
 * Runs two steps whenever the owner comes to rest: it spawns a decoy on the best free tile beside
 * the owner, then a fighter on the tile of a random decoy if at least two count.
 */
namespace KalnBattle;

/// <summary>Spawns a decoy after each move of the owner. Between two decoys a real fighter appears.</summary>
public sealed class SpiritualLeaderAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        // Cached so that the test in DSL.If and the spawn use the same tile.
        var decoyTile = DSL.Cache(
            DSL.First(DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner)), UtilityType.Tile, DSL.Caster), 1),
            matchAbilityEntities: false);
        // Untargetable decoys are left out, except those that still carry the just-summoned
        // effect, so a decoy from the first step can make up the pair.
        var decoys = DSL.Filter(
            DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true, alive), UnitTrait.Decoy, alive),
            !DSL.HasFlag(DSL.ActiveTarget, UnitFlag.Untargetable) | DSL.HasEffect(DSL.ActiveTarget, EffectType.DecoysAndMisdirection_JustSummonedEffect));
        return DSL.If(decoyTile, Summon(decoyTile, Const.unitId_2, default, GroupType.SpiritualLeader_SummonDecoy))
            & DSL.If(
                DSL.AmountIsEqualOrGreater(decoys, DSL.Two),
                Summon(DSL.MainTileOfUnits(DSL.PickRandomly(decoys, 1)), Const.unitId, SummonOptions(abilityState), GroupType.SpiritualLeader_SummonNeophyte));
    }

    private AbilityBehaviour Summon(TargetsSelector tile, AbilityConstantType unitId, SpawnUnitOptions options, GroupType group) =>
        DSL.Group(DSL.Spawn(DSL.Owner, tile, Config.GetStringConstant(unitId), options), DSL.Owner, group);
}
