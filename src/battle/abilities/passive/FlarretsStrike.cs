namespace KalnBattle;

// Starts off the board and drops in wherever it moves first.

public sealed class FlarretsStrike_TeleportAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnOwnerAbilityInit & DSL.AmountIsEqual(DSL.UnitTurnsStarted(DSL.Owner), DSL.Zero) & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveUnitFromItsTiles(DSL.Owner, removeTileFromUnit: true)
        & DSL.AddEffect(EffectType.FlarretsStrike_TeleportingIn, AbilityStateReference, DSL.Owner, turns: 2);
}

/// <summary>It may come down beside the place that it aims at.</summary>
public sealed class FlarretsStrike_MissAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor & DSL.HasEffect(DSL.Owner, EffectType.FlarretsStrike_TeleportingIn);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Unit_Foot_Tile_Id_1, DSL.TargetTiles)
        & DSL.If(
            DSL.Maybe(Constant(Const.chance)), DSL.OverrideUnitMovementTarget(DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.TargetTiles, DSL.One)))
        & DSL.RemoveEffect(DSL.Caster, EffectType.FlarretsStrike_TeleportingIn)
        & DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.FullThrottle, actor: DSL.Caster, caster: DSL.Caster);
}
