namespace KalnBattle;

/// <param name="Owner">The target of the effect that gets the additional hits.</param>
public readonly record struct AdditionalHitsWithEntity(AdditionalHits AdditionalHits, IEntity Effect, IEntity Owner);

/// <param name="OwnerId">The entity to which the effect applies.</param>
public readonly record struct AdditionalHitsData(AttackDamageOptions AttackDamageOptions, EffectType EffectType, EntityId OwnerId);
