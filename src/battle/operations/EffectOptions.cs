namespace KalnBattle;

/// <summary>Builds an effect's entity, including the state of the ability behind it, without adding it to the match.</summary>
public delegate IEntity EffectBuilder(EntityId entityId, EffectType effectType);

public struct AddEffectOptions
{
    /// <summary>The duration in turns; the default of the effect's type when null.</summary>
    public int? Turns;

    /// <summary>The effect entity that the new one belongs to.</summary>
    public IEntity? ParentEffect;

    /// <summary>The effect's level; 1 when null.</summary>
    public int? StartLevel;

    /// <summary>The new amount for an effect that changes a stat, when the owner has it already.</summary>
    public int? StatModifierValue;
}

/// <param name="EffectAdded">The new effect; null when it was refused, or when an existing one was renewed.</param>
public readonly record struct AddEffectResult(IEntity? EffectAdded);

/// <summary>Which effects to refresh, and how. By default all effects in play decide themselves whether they are active.</summary>
public struct RefreshEffectOptions(
    RefreshEffectType refreshType, RefreshEffectTrigger refreshTrigger, EntityId effectId = EntityId.NO_ENTITY, EntityId entityId = EntityId.NO_ENTITY)
{
    public RefreshEffectTrigger RefreshTrigger = refreshTrigger;
    public RefreshEffectType RefreshType = refreshType;

    /// <summary>The effect to refresh; <see cref="KalnBattle.EntityId.NO_ENTITY"/> for all effects in play.</summary>
    public EntityId EffectId = effectId;

    public EntityId EntityId = entityId;
}

/// <summary>Which effects of an owner to remove; all by default.</summary>
public struct RemoveEffectsOptions
{
    /// <summary>Removes only effects that end at this step of a death.</summary>
    public KillUnitStep? FilterByKillUnitStep;

    /// <summary>Removes only effects that end when the unit is revived.</summary>
    public bool FilterByKeepOnRevive;
}
