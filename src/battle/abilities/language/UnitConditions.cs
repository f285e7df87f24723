/*
 * Answers yes-or-no questions about the entities of a battle event, for use as conditions of
 * abilities. Most conditions about a single unit derive from AUnitTrigger, which selects the unit,
 * answers false if there is none, and otherwise leaves the decision to Holds. Conditions that look
 * at several units or at tiles, or that need the entities for more than the selection, override
 * ShouldTrigger themselves. The type of the event plays no part in the answers, and the conditions
 * store nothing between calls: they read the current state each time.
 */
namespace KalnBattle;

// Conditions about the state of units, tiles and players. They are false without the entity in question.

/// <summary>Base of conditions about one unit.</summary>
public abstract class AUnitTrigger(ITargetsSelector unit, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) : AbilityTrigger
{
    /// <summary>
    /// Sealed so that the null check cannot be bypassed by a subclass. A unit that selectionType
    /// rules out counts as missing, so the answer is false without a call of Holds.
    /// </summary>
    public sealed override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectUnit(entities, selectionType) is { } selected && Holds(selected);

    /// <summary>
    /// Gets a unit that is not null and has passed the selection type, so implementations need not
    /// check either again.
    /// </summary>
    protected abstract bool Holds(IEntity unit);
}

/// <summary>Whether the owner is alive; true for an owner that is no unit.</summary>
public sealed class OwnerIsAliveAbilityTrigger(IMatchState state) : AbilityTrigger
{
    /// <summary>
    /// The test for a unit comes first, so the match state is consulted only for owners that can be
    /// alive or dead.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => !entities.Owner.IsUnit() || entities.Owner.IsAlive(state);
}

/// <summary>
/// An owner that is no tile gives false before IsEmpty is asked.
/// </summary>
public sealed class IsOwnerEmptyTrigger : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => entities.Owner.IsTile() && entities.Owner.IsEmpty();
}

/// <summary>
/// Selects with Any so that the match state decides about life and death in Holds, not the
/// selection beforehand.
/// </summary>
public sealed class IsAliveAbilityTrigger(ITargetsSelector unit, IMatchState state) : AUnitTrigger(unit, UnitSelectionType.Any)
{
    protected override bool Holds(IEntity unit) => unit.IsAlive(state);
}

/// <param name="contains">Whether the unit must have the flag; otherwise it must not have it.</param>
public sealed class HasFlagAbilityTrigger(ITargetsSelector unit, UnitFlag flag, bool contains) : AUnitTrigger(unit, UnitSelectionType.Any)
{
    /// <summary>
    /// With contains false, a unit without the flag gives false == false, hence true. A missing
    /// unit gives false for both values of contains, so negating the whole trigger is not the same
    /// as passing the opposite value.
    /// </summary>
    protected override bool Holds(IEntity unit) => unit.HasFlag(flag) == contains;
}

public sealed class HasTraitTrigger(ITargetsSelector unitSelector, UnitTrait trait) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => Evaluate(entities);

    /// <summary>
    /// Needs no event type, so it can also be asked outside of event handling; ShouldTrigger gives
    /// the same answer.
    /// </summary>
    public bool Evaluate(in AbilityEntities entities) => unitSelector.SelectUnit(entities, UnitSelectionType.Any).HasTrait(trait);
}

public sealed class HasFactionTrigger(UnitFaction faction, ITargetsSelector unitSelector, UnitSelectionType selectionType)
    : AUnitTrigger(unitSelector, selectionType)
{
    /// <summary>
    /// The name of the enum member, converted once here rather than at each check. HasFaction takes
    /// text, so renaming a member of UnitFaction changes what is looked up.
    /// </summary>
    private readonly string _faction = faction.ToString();

    protected override bool Holds(IEntity unit) => unit.HasFaction(_faction);
}

/// <summary>Whether all others have the faction of the first entity; true without others.</summary>
public sealed class IsSameFaction(ITargetsSelector source, ITargetsSelector others) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // Without a first entity there is no faction to compare with, so the answer is false even
        // if there are no others.
        if (source.SelectUnit(entities, UnitSelectionType.Any) is not { } unit) return false;
        var faction = unit.GetFaction();
        // The first deviating faction settles the answer. If the source is among the others, it
        // matches itself and changes nothing.
        foreach (var other in others.SelectUniqueUnits(entities, UnitSelectionType.Any))
            if (other.GetFaction() != faction)
                return false;
        return true;
    }
}

/// <summary>
/// Keeps the default selection type of the base, so a dead unit gives false even if it has the
/// affinity.
/// </summary>
public sealed class HasAffinityTrigger(ITargetsSelector unitSelector, UnitAffinity affinity) : AUnitTrigger(unitSelector)
{
    protected override bool Holds(IEntity unit) => unit.HasAffinity(affinity);
}

/// <param name="checkForUniversalDamage">Whether universal damage counts as any type.</param>
public sealed class HasDamageTypeTrigger(ITargetsSelector selector, DamageType damageType, bool checkForUniversalDamage) : AbilityTrigger
{
    /// <summary>
    /// An entity without a UnitComponent gives false. The universal type stands in for others in
    /// one direction: a universal unit matches another requested type if the switch is on, but a
    /// request for the universal type matches just universal units.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        selector.SelectFirst(entities) is { } entity && entity.TryGetComponent(out UnitComponent? unit) &&
        (unit.DamageType == damageType || checkForUniversalDamage && unit.DamageType == DamageType.Universal);
}

/// <summary>
/// Holds adds no demand, so selectionType alone decides which units count as present.
/// </summary>
public sealed class HasUnitTrigger(ITargetsSelector unitSelector, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : AUnitTrigger(unitSelector, selectionType)
{
    protected override bool Holds(IEntity unit) => true;
}

public sealed class HasTileTrigger(ITargetsSelector unitSelector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => unitSelector.SelectTile(entities) != null;
}

/// <summary>Whether the first entity is a unit itself, not a tile or foot of one.</summary>
public sealed class IsUnitTrigger(ITargetsSelector unitSelector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) => unitSelector.SelectFirst(entities).IsUnit();
}

public sealed class CanMoveTrigger(ITargetsSelector target) : AUnitTrigger(target, UnitSelectionType.OnlyTargetable)
{
    protected override bool Holds(IEntity unit) => unit.CanMove();
}

/// <summary>
/// The default selection type would drop dead units before Holds could ask about their revival, so
/// this one demands only that they are targetable.
/// </summary>
public sealed class CanBeRevivedTrigger(ITargetsSelector target, HealType healType, IBattleQuery query)
    : AUnitTrigger(target, UnitSelectionType.OnlyTargetable)
{
    protected override bool Holds(IEntity unit) => query.CanBeRevived(unit, healType);
}

/// <summary>Whether the unit has lost health or armour that a repair can restore.</summary>
public sealed class IsRepairable(ITargetsSelector unitSelector, HealScope scope, IAttackQuery attackQuery) : AUnitTrigger(unitSelector)
{
    protected override bool Holds(IEntity unit) => attackQuery.EntityCanBeRepaired(unit, scope, hasStatsMissing: true, removeEffects: false);
}

/// <summary>Whether all units have lost health; true without units.</summary>
public sealed class IsWoundedTrigger(ITargetsSelector targets) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // One unit at full health is enough for false: missing amounts of 3 and 0 give false, 3
        // and 7 give true. Where a unit must exist, combine this with HasUnitTrigger, as an empty
        // selection passes.
        foreach (var unit in targets.SelectUniqueUnits(entities))
            if (unit.GetStat(StatType.Health, StatPart.Missing) == 0)
                return false;
        return true;
    }
}

/// <summary>Whether one of the units is moving.</summary>
public sealed class IsMovingTrigger(ITargetsSelector selector) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // A pending position marks a unit as moving. The component is fetched without a test, so
        // the selector should yield units that have a MovementComponent.
        foreach (var unit in selector.SelectUniqueUnits(entities, UnitSelectionType.Any))
            if (unit.GetComponent<MovementComponent>().PendingPosition != null)
                return true;
        return false;
    }
}

/// <summary>
/// Selects with Any because a unit killed this turn is normally dead and would be missed by the
/// default selection.
/// </summary>
public sealed class KilledThisTurnTrigger(ITargetsSelector unit) : AUnitTrigger(unit, UnitSelectionType.Any)
{
    protected override bool Holds(IEntity unit) => unit.GetComponent<UnitComponent>().KilledThisTurn;
}

/// <summary>Whether one of the units died for this reason.</summary>
/// <param name="deathAbilityOrEffect">The ability or effect behind the death; null for any.</param>
public sealed class HasDeathReasonTrigger(ITargetsSelector selector, DamageReason deathReason, AbilityOrEffect? deathAbilityOrEffect = null) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // Reason and ability must match in the same death: one unit with the right reason and
        // another with the right ability do not add up to true. Units without a death reason are
        // passed over.
        foreach (var unit in selector.SelectUniqueUnits(entities, UnitSelectionType.Any))
            if (unit.GetComponent<UnitComponent>().DeathReason is { } death && death.Reason == deathReason &&
                (deathAbilityOrEffect is not { } ability || death.IsFromAbility(ability)))
                return true;
        return false;
    }
}

/// <summary>
/// One block suffices, but the default selection makes the answer false once the blocker is dead.
/// </summary>
public sealed class HasBlockedThisTurnTrigger(ITargetsSelector unit) : AUnitTrigger(unit)
{
    protected override bool Holds(IEntity unit) => unit.GetComponent<UnitComponent>().NumBlocksMadeThisTurn > 0;
}

public sealed class HasTakenDamageOfDamageProfileThisTurnTrigger(ITargetsSelector unit, DamageProfileType damageProfileType) : AUnitTrigger(unit)
{
    protected override bool Holds(IEntity unit) => unit.HasTakenDamageOfDamageProfileThisTurn(damageProfileType);
}

/// <summary>Whether the unit was damaged with this profile exactly this many times this turn.</summary>
public sealed class HasTakenDamageOfDamageProfileThisTurnAmountOfTimesTrigger(
    ITargetsSelector unit, DamageProfileType damageProfileType, int times, UnitSelectionType unitSelectionType) : AUnitTrigger(unit, unitSelectionType)
{
    /// <summary>
    /// With times 2, one hit gives false, the second true and the third false again. A profile
    /// without an entry gives false before the numbers are compared.
    /// </summary>
    protected override bool Holds(IEntity unit) =>
        unit.GetComponent<UnitComponent>().ReceiveDamageTypeThisTurn.TryGetValue(damageProfileType, out int count) && count == times;
}

public sealed class UnitHasSpawnSourceTrigger(ITargetsSelector unit, SpawnSource spawnSource, UnitSelectionType selectionType)
    : AUnitTrigger(unit, selectionType)
{
    protected override bool Holds(IEntity unit) => unit.GetComponent<UnitComponent>().SpawnSource == spawnSource;
}

/// <summary>Whether an enhancement applies to the unit. It applies to the first unit of each kind, not to copies.</summary>
public sealed class IsEnhancementTargetTrigger(ITargetsSelector unit, ITargetsSelector enhancementTargets) : AbilityTrigger
{
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        if (unit.SelectUnit(entities, UnitSelectionType.Any) is not { } selected) return false;
        // The first target with the same unit id settles the answer, so the order of the targets
        // matters. If two copies with Ids 4 and 9 come in this order, the answer is true for 4 and
        // false for 9.
        foreach (var target in enhancementTargets.Select(entities))
            if (target.GetUnitId() == selected.GetUnitId())
                return target.Id == selected.Id;
        return false;
    }
}

public sealed class UnitHasTriggeredAbilityTrigger(ITargetsSelector unitSelector, TriggeredAbilityType abilityType) : AUnitTrigger(unitSelector)
{
    protected override bool Holds(IEntity unit) => unit.HasTriggeredAbility(abilityType);
}

public sealed class TileHasTriggeredAbilityTrigger(ITargetsSelector tileSelector, TriggeredAbilityType abilityType) : AbilityTrigger
{
    /// <summary>
    /// The comparison with true turns the null of a missing tile into false.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        tileSelector.SelectTile(entities)?.HasTriggeredAbility(abilityType) == true;
}

/// <summary>
/// Asks whether the ability has already gone off, whereas UnitHasTriggeredAbilityTrigger asks
/// whether the unit has it.
/// </summary>
public sealed class HasTriggeredAbilityBeenTriggeredTrigger(ITargetsSelector unit, TriggeredAbilityType triggeredAbilityType) : AUnitTrigger(unit)
{
    protected override bool Holds(IEntity unit) => unit.GetComponent<TriggeredAbilityComponent>().HasBeenTriggered(triggeredAbilityType);
}

/// <summary>
/// Not derived from AUnitTrigger because the formula needs the entities, which Holds does not
/// receive.
/// </summary>
public sealed class UnitHasFinishedMinTurnsAbilityTrigger(ITargetsSelector unit, IAmountFormula amount, UnitSelectionType selectionType) : AbilityTrigger
{
    public UnitHasFinishedMinTurnsAbilityTrigger(ITargetsSelector unit, int amount, UnitSelectionType selectionType)
        : this(unit, new DirectAmount(amount), selectionType) { }

    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType)
    {
        // Calculated anew at each check, so the threshold may change during the battle. With 2, a
        // unit that has finished one turn gives false, and one with two or more gives true.
        int least = amount.Calculate(entities);
        return unit.SelectUnit(entities, selectionType) is { } selected && selected.GetTurnsFinished() >= least;
    }
}
