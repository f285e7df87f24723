namespace KalnBattle;

/// <summary>Adds a tile to the danger zone of friends next to the owner, because the owner can give them extra movement.</summary>
public sealed class RelentlessMarchDangerZoneEffect() : BaseEffect(TriggeredAbilityType.RelentlessMarch)
{
    protected override TargetsSelector Targets => DSL.AdjacentFriends(DSL.Owner, unique: true);

    protected override EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) =>
        new EffectRangeBonus { Trigger = DSL.OwnerIsActor, ExtraRange = RelentlessMarchEffect.GetExtraMovementAmount() };
}
