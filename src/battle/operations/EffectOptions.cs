namespace KalnBattle;

/// <summary>Builds an effect's entity, with the state of the ability behind it, without adding it to the match.</summary>
public delegate IEntity EffectBuilder(EntityId entityId, EffectType effectType);

public struct AddEffectOptions
{
    /// <summary>The default of the effect's type when absent.</summary>
    public int? Turns;

    /// <summary>The effect entity that the new one belongs to.</summary>
    public IEntity? ParentEffect;

    /// <summary>1 when absent.</summary>
    public int? StartLevel;

    /// <summary>The new amount of an effect that changes a stat and is there already.</summary>
    public int? StatModifierValue;
}

/// <param name="EffectAdded">None when the effect was refused or one already there was updated.</param>
public readonly record struct AddEffectResult(IEntity? EffectAdded);

/// <summary>Which effects to refresh, and how. By default all effects in play, as they themselves decide.</summary>
public struct RefreshEffectOptions(
    RefreshEffectType refreshType, RefreshEffectTrigger refreshTrigger, EntityId effectId = EntityId.NO_ENTITY, EntityId entityId = EntityId.NO_ENTITY)
{
    public RefreshEffectTrigger RefreshTrigger = refreshTrigger;
    public RefreshEffectType RefreshType = refreshType;

    /// <summary><see cref="KalnBattle.EntityId.NO_ENTITY"/> for all effects in play.</summary>
    public EntityId EffectId = effectId;

    public EntityId EntityId = entityId;
}

/// <summary>Which effects of an owner to remove; all by default.</summary>
public struct RemoveEffectsOptions
{
    /// <summary>Only those that go at this step of a death.</summary>
    public KillUnitStep? FilterByKillUnitStep;

    /// <summary>Only those that do not outlast a revival.</summary>
    public bool FilterByKeepOnRevive;
}
