namespace KalnBattle;

/// <param name="Owner">The one of the effect's targets that gets the hits.</param>
public readonly record struct AdditionalHitsWithEntity(AdditionalHits AdditionalHits, IEntity Effect, IEntity Owner);

/// <param name="OwnerId">The entity that the effect applies to.</param>
public readonly record struct AdditionalHitsData(AttackDamageOptions AttackDamageOptions, EffectType EffectType, EntityId OwnerId);
