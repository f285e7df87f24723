namespace KalnBattle;

/// <summary>The origin of damage.</summary>
/// <param name="OverrideKillerId">The entity that is credited with a kill in place of the caster.</param>
/// <param name="AdditionalHitSource">The effect that added the hit.</param>
public record struct DamageSource(
    EntityId CasterId, EntityId? OverrideKillerId, DamageReason Reason, AbilityOrEffect? AbilityOrEffect, EffectType? AdditionalHitSource = null)
{
    public readonly EntityId KillerId => OverrideKillerId is { } killer and not EntityId.NO_ENTITY ? killer : CasterId;

    /// <summary>Whether the damage comes from a triggered ability, or from an active one that is more than a regular attack.</summary>
    public readonly bool IsFromAnyAbility =>
        AbilityOrEffect?.TriggeredAbility != null ||
        (AbilityOrEffect?.ActiveAbility is { } ability && !StaticBattleRules.ActiveAbility.IsRegularAttack(ability));

    public readonly bool IsFromAbility(AbilityOrEffect ability) => AbilityOrEffect is { } source && source == ability;

    public override readonly string ToString() =>
        $"DamageSource(Reason: {Reason}, CasterId: {CasterId}, KillerId: {KillerId} AbilityOrEffect: {AbilityOrEffect})";
}
