namespace KalnBattle;

/// <summary>Friends next to the owner threaten a tile more, as they can come along.</summary>
public sealed class RelentlessMarchDangerZoneEffect() : BaseEffect(TriggeredAbilityType.RelentlessMarch)
{
    protected override TargetsSelector Targets => DSL.AdjacentFriends(DSL.Owner, unique: true);

    protected override EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) =>
        new EffectRangeBonus { Trigger = DSL.OwnerIsActor, ExtraRange = RelentlessMarchEffect.GetExtraMovementAmount() };
}
