namespace KalnBattle;

/// <summary>
/// Ties its owner to one other entity. It ends when that one dies or leaves, and, as the type says, when they get too far from each other.
/// Each bond is an effect of its own. One that was added without the other entity lasts until it is removed.
/// </summary>
public abstract class ABondEffect(
    AbilityOrEffect? sourceAbility = null, UnitEffectType? unitEffectType = null, bool hasAutomaticActivation = true, UnitAffinity? affinity = null)
    : BaseEffect(sourceAbility, unitEffectType, hasAutomaticActivation, affinity)
{
    public override bool AlwaysCreateOneEntityPerEffect => true;

    /// <summary>How far apart they may be. It takes precedence over <see cref="Adjacent"/>.</summary>
    protected virtual int? Range => null;

    /// <summary>They must stay next to each other.</summary>
    protected virtual bool Adjacent => false;

    protected virtual bool RemoveOnBondedEntityDeath => true;

    protected static EntityId BondedEntityId(IEntity effect) =>
        effect.TryGetComponent<BondComponent>(out var bond) ? bond.BondedEntityId : EntityId.NO_ENTITY;

    protected TargetsSelector BondedEntitySelector(IEntity effect) => DSL.WithInstanceId(BondedEntityId(effect));

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType)
    {
        if (!effect.HasComponent<BondComponent>()) return null;
        return triggerType switch
        {
            EventTriggerType.UnitRemoved or EventTriggerType.PreUnitDeath_2 when RemoveOnBondedEntityDeath =>
                React(DSL.IsEntityWithIdTarget(BondedEntityId(effect)), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_2 when Range is { } range =>
                React(!DSL.IsInRange(DSL.Owner, BondedEntitySelector(effect), DSL.Direct(range)), GetRemoveEffectBehaviour(effect)),
            EventTriggerType.UnitPositionChanged_2 when Adjacent =>
                React(!DSL.IsAdjacent(DSL.Owner, BondedEntitySelector(effect)), GetRemoveEffectBehaviour(effect)),
            _ => null,
        };
    }
}

/// <summary>
/// An attack that has been announced: at the start of the attacker's next turn the attacker runs a triggered ability against the owner of the
/// effect, which then ends.
/// </summary>
public abstract class APendingAttackEffect(AbilityOrEffect? sourceAbility = null) : ABondEffect(sourceAbility)
{
    public override int Priority => -1000;
    protected override bool RemoveOnBondedEntityDeath => !IsExecutedIfOwnerDies();

    protected abstract TargetsSelector GetAttackingUnitSelector(IEntity effect);
    protected abstract TriggeredAbilityType GetTriggeredAbilityType();

    /// <summary>The attack comes even when the bonded attacker has died.</summary>
    protected abstract bool IsExecutedIfOwnerDies();

    protected virtual AbilityTrigger GetAttackTrigger(IEntity effect) => DSL.IsTurnOf(GetAttackingUnitSelector(effect));
    protected TargetsSelector GetOwnerTileSelector(IEntity owner) => DSL.WithInstanceId(owner.Id);

    protected virtual AbilityBehaviour GetAttackBehaviour(IEntity owner, IEntity effect)
    {
        var attacker = GetAttackingUnitSelector(effect);
        return DSL.TriggerAbility(
            attacker, GetTriggeredAbilityType(), actor: attacker, caster: attacker, target: GetOwnerTileSelector(owner), selectionType: UnitSelectionType.Any);
    }

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_DelayedAttacks
            ? React(GetAttackTrigger(effect), GetAttackBehaviour(entities.Owner, effect) & GetRemoveEffectBehaviour(effect))
            : base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType);
}

/// <summary>Who strikes a <see cref="PendingAttack"/>.</summary>
public enum PendingAttacker
{
    /// <summary>The effect sits on the attacker, and marks tell whom it strikes.</summary>
    Owner,

    /// <summary>The effect sits on the one who will be struck, or on a tile, bonded to the attacker.</summary>
    BondedEntity,
}

/// <summary>
/// A pending attack in one line:
/// <code>public sealed class HeavyRailRifle_PendingAttackEffect() : PendingAttack(ActiveAbilityType.HeavyRailRifle, TriggeredAbilityType.HeavyRailRifle_Attack, PendingAttacker.Owner);</code>
/// </summary>
/// <param name="attack">What the attacker runs, usually a <see cref="FiredPart"/>.</param>
/// <param name="survivesAttacker">It strikes even when the attacker is dead; then the attack must allow for a dead owner, too.</param>
public abstract class PendingAttack(AbilityOrEffect sourceAbility, TriggeredAbilityType attack, PendingAttacker attacker, bool survivesAttacker = false, int priority = -1000)
    : APendingAttackEffect(sourceAbility)
{
    public override int Priority => priority;

    protected override TargetsSelector GetAttackingUnitSelector(IEntity effect) =>
        attacker == PendingAttacker.Owner ? DSL.Owner : BondedEntitySelector(effect);

    protected override TriggeredAbilityType GetTriggeredAbilityType() => attack;
    protected override bool IsExecutedIfOwnerDies() => survivesAttacker;
}
