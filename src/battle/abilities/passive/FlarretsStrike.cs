/*
 * Takes the owner off the board at the start and lets it arrive later by a move. The teleport
 * ability marks it with FlarretsStrike_TeleportingIn, and the other two abilities test that
 * effect. A move while marked goes through the miss ability, which may shift the landing and
 * clears the mark. If the mark is still there when the owner's turn finishes, the fallback ability
 * steps in.
 */
namespace KalnBattle;

public sealed class FlarretsStrike_TeleportAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An owner that has already started a turn or moved stays on the board when its abilities are
    /// initialised.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit & DSL.AmountIsEqual(DSL.UnitTurnsStarted(DSL.Owner), DSL.Zero) & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveUnitFromItsTiles(DSL.Owner, removeTileFromUnit: true)
        & DSL.AddEffect(EffectType.FlarretsStrike_TeleportingIn, AbilityStateReference, DSL.Owner, turns: 2);
}

/// <summary>The owner may land next to the chosen tile.</summary>
public sealed class FlarretsStrike_MissAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn);

    /// <summary>
    /// The chosen tile is reported before the override can change the landing.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Unit_Foot_Tile_Id_1, DSL.TargetTiles)
        & DSL.If(
            DSL.Maybe(Constant(Const.chance)), DSL.OverrideUnitMovementTarget(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.TargetTiles, DSL.One)))
        & DSL.RemoveEffect(DSL.Caster, EffectType.FlarretsStrike_TeleportingIn)
        & DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.FullThrottle, actor: DSL.Caster, caster: DSL.Caster);
}

/// <summary>Places an owner that is still off the board at the end of its turn. If there is no free tile, it dies.</summary>
public sealed class FlarretsStrike_FallbackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The choice is cached because the move fills the tile: a second search for free tiles
        // could give another one, and the effect would miss the landing place.
        var tile = DSL.Cache(
            DSL.First(DSL.SortTilesByUtility(DSL.CanAddUnit(DSL.AllTiles()), DSL.Caster, UtilityType.UnitMovement), 1), matchAbilityEntities: false);
        return DSL.MoveUnit(DSL.Caster, tile) & DSL.AddEffect(EffectType.FlarretsStrike_AlreadyUsedTile, AbilityStateReference, tile, DSL.One)
            & DSL.If(
                !DSL.HasTile(DSL.Tiles(DSL.Caster)),
                DSL.RemoveEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn)
                & DSL.Kill(DSL.Caster, DSL.Caster, KillUnitBehaviourOptions.ForDirectKill()));
    }
}
