using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

/// <summary>
/// The data of an event for abilities and effects: its actor, caster and target, its cause and the damage. All fields may be null. Caster, Target, Owner and
/// Effect are not declared as nullable, because most code reads them only for events that have them. Copies share the lists.
/// </summary>
public struct AbilityEntities : IEquatable<AbilityEntities>
{
    /// <summary>The entity whose action led to the event.</summary>
    public IEntity? Actor;

    /// <summary>The entity that used the ability or dealt the damage.</summary>
    [AllowNull] public IEntity Caster;

    /// <summary>The entity that the event is about.</summary>
    [AllowNull] public IEntity Target;

    /// <summary>The owner of the ability or effect that handles the event.</summary>
    [AllowNull] public IEntity Owner;

    /// <summary>The entity that a repetition or a chain handles now.</summary>
    public IEntity? ActiveTarget;

    /// <summary>The entity that a chain handled before.</summary>
    public IEntity? PreviousActiveTarget;

    public IEntity? TargetTile;
    public List<IEntity>? TargetTiles;
    public IEntity? CasterTile;
    public List<IEntity>? CasterTiles;

    /// <summary>The player whose turn it is.</summary>
    public IEntity? ActivePlayer;

    /// <summary>The effect that handles the event.</summary>
    [AllowNull] public IEntity Effect;

    /// <summary>The ability or effect that is being executed.</summary>
    public AbilityOrEffect? CurrentAbilityOrEffect;

    /// <summary>The ability or effect that caused the current one.</summary>
    public AbilityOrEffect? ParentAbilityOrEffect;

    /// <summary>The ability or effect that raised the event.</summary>
    public AbilityOrEffect? TriggerAbilityOrEffect;

    public DamageProfileType? DamageProfile;
    public List<DamageProfileType>? UsedDamageProfiles;

    /// <summary>The used damage profiles that had an effect on the target.</summary>
    public List<DamageProfileType>? AppliedDamageProfiles;

    public DamageType? DamageType;

    /// <summary>The damage before all reductions.</summary>
    public int? InitialDamage;

    public int? HealthDamage;
    public int? ArmorDamage;
    public int? TotalDamage;
    public List<int>? IndividualHitDamage;
    public bool WasCrit;
    public bool WasBlock;
    public bool? WasOverkilled;

    /// <summary>The place of the hit in its attack, from 0.</summary>
    public int? HitIndex;

    public bool? IsFirstDamagingHit;
    public int? MovementSteps;

    public AbilityEntities(
        IEntity? caster = null, IEntity? actor = null, IEntity? target = null, IEntity? owner = null, IEntity? casterTile = null, IEntity? activePlayer = null,
        List<IEntity>? casterTiles = null, IEntity? effect = null, IEntity? targetTile = null, List<IEntity>? targetTiles = null, IEntity? activeTarget = null,
        IEntity? previousActiveTarget = null, AbilityOrEffect? currentAbilityOrEffect = null, AbilityOrEffect? parentAbilityOrEffect = null,
        AbilityOrEffect? triggerAbilityOrEffect = null, DamageProfileType? damageProfile = null, List<DamageProfileType>? usedDamageProfiles = null,
        List<DamageProfileType>? appliedDamageProfiles = null, DamageType? damageType = null, int? healthDamage = null, int? armorDamage = null,
        int? initialDamage = null, int? totalDamage = null, bool wasCrit = false, bool wasBlock = false, bool? wasOverkilled = null, int? hitIndex = null,
        bool? isFirstDamagingHit = null, int? movementSteps = null, List<int>? individualHitDamage = null)
    {
        Actor = actor;
        Caster = caster;
        Target = target;
        Owner = owner;
        ActiveTarget = activeTarget;
        PreviousActiveTarget = previousActiveTarget;
        TargetTile = targetTile;
        TargetTiles = targetTiles;
        CasterTile = casterTile;
        CasterTiles = casterTiles;
        ActivePlayer = activePlayer;
        Effect = effect;
        CurrentAbilityOrEffect = currentAbilityOrEffect;
        ParentAbilityOrEffect = parentAbilityOrEffect;
        TriggerAbilityOrEffect = triggerAbilityOrEffect;
        DamageProfile = damageProfile;
        UsedDamageProfiles = usedDamageProfiles;
        AppliedDamageProfiles = appliedDamageProfiles;
        DamageType = damageType;
        InitialDamage = initialDamage;
        HealthDamage = healthDamage;
        ArmorDamage = armorDamage;
        TotalDamage = totalDamage;
        IndividualHitDamage = individualHitDamage;
        WasCrit = wasCrit;
        WasBlock = wasBlock;
        WasOverkilled = wasOverkilled;
        HitIndex = hitIndex;
        IsFirstDamagingHit = isFirstDamagingHit;
        MovementSteps = movementSteps;
    }

    /// <summary>A copy with another active target; null keeps the current one.</summary>
    public AbilityEntities(in AbilityEntities entities, IEntity? activeTarget = null)
    {
        this = entities;
        if (activeTarget != null) ActiveTarget = activeTarget;
    }

    public readonly ActiveAbilityType? ParentAbilityType => ParentAbilityOrEffect?.ActiveAbility;
    public readonly ActiveAbilityType? TriggerAbilityType => TriggerAbilityOrEffect?.ActiveAbility;

    public readonly bool HasCasterPosition => CasterTiles != null || CasterTile != null;
    public readonly UnitPosition CasterPosition => CasterTiles != null ? new(CasterTiles) : new(CasterTile);
    public readonly bool HasTargetPosition => TargetTiles != null || TargetTile != null;
    public readonly UnitPosition TargetPosition => TargetTiles != null ? new(TargetTiles) : new(TargetTile);

    public readonly AbilityExecutionContext GetAbilityExecutionContext() =>
        new() { Current = CurrentAbilityOrEffect, Trigger = TriggerAbilityOrEffect, Parent = ParentAbilityOrEffect };

    /// <summary>Compares entities and lists by reference.</summary>
    public readonly bool Equals(AbilityEntities other) =>
        Actor == other.Actor && Caster == other.Caster && Target == other.Target && Owner == other.Owner &&
        ActiveTarget == other.ActiveTarget && PreviousActiveTarget == other.PreviousActiveTarget &&
        TargetTile == other.TargetTile && TargetTiles == other.TargetTiles &&
        CasterTile == other.CasterTile && CasterTiles == other.CasterTiles &&
        ActivePlayer == other.ActivePlayer && Effect == other.Effect &&
        CurrentAbilityOrEffect == other.CurrentAbilityOrEffect && ParentAbilityOrEffect == other.ParentAbilityOrEffect &&
        TriggerAbilityOrEffect == other.TriggerAbilityOrEffect &&
        DamageProfile == other.DamageProfile && UsedDamageProfiles == other.UsedDamageProfiles &&
        AppliedDamageProfiles == other.AppliedDamageProfiles && DamageType == other.DamageType &&
        InitialDamage == other.InitialDamage && HealthDamage == other.HealthDamage && ArmorDamage == other.ArmorDamage &&
        TotalDamage == other.TotalDamage && IndividualHitDamage == other.IndividualHitDamage &&
        WasCrit == other.WasCrit && WasBlock == other.WasBlock && WasOverkilled == other.WasOverkilled &&
        HitIndex == other.HitIndex && IsFirstDamagingHit == other.IsFirstDamagingHit && MovementSteps == other.MovementSteps;

    public override readonly bool Equals(object? other) => other is AbilityEntities entities && Equals(entities);

    public override readonly int GetHashCode() =>
        HashCode.Combine(Actor?.Id, Caster?.Id, Target?.Id, Owner?.Id, ActiveTarget?.Id, CasterTile?.Id, Effect?.Id);
}
