namespace KalnBattle;

/// <summary>The state of one effect. Effects are entities of their own; their classes are shared and hold no state.</summary>
public sealed class EffectComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(EffectComponent)];

    /// <summary>The entity whose ability or effect created this one.</summary>
    public EntityId SourceUnitId;

    /// <summary>The entity whose <see cref="EffectsOwnedComponent"/> lists the effect.</summary>
    public EntityId OwnerId;

    public AbilityStateReference AbilityState;

    /// <summary>The entities that the effect covers now, by ascending id.</summary>
    public List<EntityId> TargetIds = [];

    /// <summary>The targets to which the effect is applied now, in the order of application.</summary>
    public List<EntityId> AppliedTargetIds = [];

    public EffectType EffectType;
    public bool IsActive;
    public bool HasTurns;
    public bool BeingRemoved;
    public bool Removed;
    public int InitialTurns;
    public int RemainingTurns;
    public int Level = 1;
    public EntityId ParentEffect;
    public List<EntityId> SubEffects = [];

    public override ComponentId GetComponentId() => ComponentId;

    /// <summary>Adds the target, in order of id, even if it is in the list already.</summary>
    public void AddTargetId(EntityId targetId)
    {
        var index = TargetIds.Count;
        while (index > 0 && TargetIds[index - 1] > targetId) index--;
        TargetIds.Insert(index, targetId);
    }

    public void RemoveOneTurn()
    {
        if (RemainingTurns > 0) RemainingTurns--;
    }

    public bool ShouldBeRemoved() => HasTurns && RemainingTurns == 0;

    public override IComponent Copy()
    {
        var copy = (EffectComponent)base.Copy();
        copy.TargetIds = [.. TargetIds];
        copy.AppliedTargetIds = [.. AppliedTargetIds];
        copy.SubEffects = [.. SubEffects];
        return copy;
    }

    public string GetPropertiesString() =>
        $"EffectType: {EffectType}, IsActive: {IsActive}, Removed: {Removed}, CasterId: {OwnerId}, " +
        $"Targets: {TargetIds.ToStringIncludingContent()}, HasTurns: {HasTurns}, RemainingTurns: {RemainingTurns}";

    public override string ToString() => $"[Effect {GetPropertiesString()}]";
}

public sealed class BondComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(BondComponent)];

    /// <summary>The entity bonded to the effect's owner.</summary>
    public EntityId BondedEntityId;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[Bond BondedEntityId: {BondedEntityId}]";
}

public sealed class StatModifierComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(StatModifierComponent)];

    public StatType StatType;
    public int Amount;

    /// <summary>How many times the effect has been applied.</summary>
    public int ApplyCounter;

    public bool IsDynamic;

    /// <summary>Whether the modification is kept from the player.</summary>
    public bool IsHidden;

    public override ComponentId GetComponentId() => ComponentId;

    public override string ToString() =>
        $"[StatModifier stat: {StatType}, amount: {Amount}, dynamic: {IsDynamic}, hidden: {IsHidden}]";
}

public sealed class StatOverrideComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(StatOverrideComponent)];

    public StatType StatType;
    public int Amount;

    /// <summary>Whether the override is kept from the player.</summary>
    public bool IsHidden;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[StatOverride stat: {StatType}, amount: {Amount}, hidden: {IsHidden}]";
}

public sealed class AbilityStatModifierComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(AbilityStatModifierComponent)];

    public AbilityVarOrConst VarOrConst;
    public int Amount;

    public override ComponentId GetComponentId() => ComponentId;
    public override string ToString() => $"[StatModifier VarOrConst: {VarOrConst}, amount: {Amount}]";
}

/// <summary>The units that an enhancement of the environment strengthens.</summary>
public sealed class EnhancementComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(EnhancementComponent)];

    /// <summary>The number of times that the enhancement counts, by unit configuration.</summary>
    public OrderedDictionary<UnitConfigId, int> Targets = [];

    public int StackAmount;

    public override ComponentId GetComponentId() => ComponentId;

    public override IComponent Copy()
    {
        var copy = (EnhancementComponent)base.Copy();
        copy.Targets = new(Targets);
        return copy;
    }

    public override string ToString() => $"[Target Ids:{Targets.ToStringIncludingContent()}]";
}

/// <summary>The effects that an entity owns, in the order in which they were added.</summary>
public sealed class EffectsOwnedComponent : BaseComponent
{
    public static readonly ComponentId ComponentId = ComponentIds[typeof(EffectsOwnedComponent)];

    public List<EntityId> ActiveEffectIds = [];

    public override ComponentId GetComponentId() => ComponentId;
    public override IComponent Copy() => new EffectsOwnedComponent { ActiveEffectIds = [.. ActiveEffectIds] };
    public override string ToString() => $"[EffectsCasted Ids:{ActiveEffectIds.ToStringIncludingContent()}]";
}
