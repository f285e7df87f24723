namespace KalnBattle;

/// <summary>Where damage comes from.</summary>
/// <param name="OverrideKillerId">Who is credited with a kill in place of the caster.</param>
/// <param name="AdditionalHitSource">The effect that added the hit.</param>
public record struct DamageSource(
    EntityId CasterId, EntityId? OverrideKillerId, DamageReason Reason, AbilityOrEffect? AbilityOrEffect, EffectType? AdditionalHitSource = null)
{
    public readonly EntityId KillerId => OverrideKillerId is { } killer and not EntityId.NO_ENTITY ? killer : CasterId;

    public readonly bool IsFromAbility(AbilityOrEffect ability) => AbilityOrEffect is { } source && source == ability;

    public override readonly string ToString() =>
        $"DamageSource(Reason: {Reason}, CasterId: {CasterId}, KillerId: {KillerId} AbilityOrEffect: {AbilityOrEffect})";
}
