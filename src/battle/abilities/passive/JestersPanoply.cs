namespace KalnBattle;

// After a block the owner evades all further hits of the attack, and moves toward the attacker.

public sealed class JestersPanoplyAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitBlocked) & DSL.OwnerIsTarget & !DSL.HasTrait(DSL.Caster, UnitTrait.Object) & !DSL.HasBlockedThisTurn(DSL.Target)
        & !DSL.HasEffect(DSL.Owner, EffectType.JestersPanoply_IgnoreHits);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => triggerType switch
    {
        EventTriggerType.UnitBlocked =>
            DSL.AddEffect(EffectType.JestersPanoply_IgnoreHits, AbilityStateReference, DSL.Owner)
            + DSL.TriggerAbilityDelayed(DSL.Owner, TriggeredAbilityType.JestersPanoply),
        EventTriggerType.Custom =>
            DSL.Inform(TagKey.Attacker_Id, DSL.Actor) + DSL.If(!DSL.IsAdjacent(DSL.Owner, DSL.Caster), StepTowardsAttacker()),
        _ => DSL.Nothing(),
    };

    private AbilityBehaviour StepTowardsAttacker()
    {
        var tiles = DSL.MovableTilesInRange(DSL.Owner, DSL.MainTileOfUnits(DSL.Owner), DSL.One, ignoreFlags: true);
        return DSL.MoveUnit(DSL.Owner, DSL.First(DSL.SortByDistance(tiles, DSL.Caster), 1), new() { SetMoved = DSL.False });
    }
}

public sealed class JestersPanoplyAbility_DiscardHits : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OwnerIsTarget & DSL.On(EventTriggerType.PreAttackHit) & DSL.HasEffect(DSL.Owner, EffectType.JestersPanoply_IgnoreHits);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.DiscardHit(DSL.Owner);
}

/// <summary>Publishes that a move is a regular one, to distinguish it from the move after a block.</summary>
public sealed class JestersPanoplyAbility_MoveVisual : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor & !DSL.TriggeringAbilityIs(ActiveAbilityType.KissOfDeath);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Inform(TagKey.Is_Regular_Move, 1);
}
