namespace KalnBattle;

/// <summary>Where damage comes from.</summary>
public record struct DamageSource(
    EntityId CasterId, EntityId? OverrideKillerId, DamageReason Reason, AbilityOrEffect? AbilityOrEffect, EffectType? AdditionalHitSource = null);
