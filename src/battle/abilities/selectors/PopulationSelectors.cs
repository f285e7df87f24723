/*
 * Supplies units from the whole match or narrows another selector's units by state, side, ability,
 * stat, id or weapon. Whole-match selectors ask the query or the state directly. Most filters
 * derive from UnitFilterSelector, which collects units into the caller's list and compacts it in
 * place according to the subclass's Keeps. Others build a new list in Select, or override Collect
 * themselves where they need a reference unit or a limit first. The triggers at the end answer yes
 * or no about one selected unit instead of returning a list.
 */
using KalnCore;

namespace KalnBattle;

// Selectors of all units, and of those with certain properties, sides or states.

public sealed class AllUnitsSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetAllUnits();
}

/// <summary>The units are returned as they are, without a check whether they can be targeted.</summary>
public sealed class AllAliveUnitsSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    /// <summary>
    /// This and the next property are promises about the list from GetAllAliveUnits, so they hold
    /// only while that query returns nothing but units, without repeats.
    /// </summary>
    public override bool ReturnsOnlyUnits => true;
    public override bool ReturnsOnlyUnique => true;

    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetAllAliveUnits();
}

public sealed class AllDeadUnitsSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetAllDeadUnits();
}

public sealed class AllAliveMachinesSelector(IMatchState state, IBattleQuery query) : TargetsSelector(state)
{
    public override List<IEntity> Select(in AbilityEntities entities = default) => query.GetAllAliveMachines();
}

/// <summary>The units that the current player controls.</summary>
public sealed class CurrentTurnUnitsSelector(IMatchState state) : TargetsSelector(state)
{
    /// <summary>
    /// Between turns or whenever there is no current player, the selection is empty. Ownership is
    /// read from the player's current list of unit ids, which is copied before the lookup.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities entities = default) =>
        State.GetCurrentPlayer() is { } player ? State.Get([.. player.GetComponent<PlayerComponent>().CurrentlyOwnedUnitIds]) : [];
}

/// <summary>Base of selectors that filter the units of another one.</summary>
/// <param name="unique">Whether each unit is selected once; otherwise once for each selected entity that refers to it.</param>
public abstract class UnitFilterSelector(IMatchState state, ITargetsSelector entities, UnitSelectionType selectionType, bool unique) : CollectingSelector(state)
{
    /// <summary>
    /// Appends to a list that may already hold entries of other selectors. Entries before start are
    /// therefore neither tested nor moved. The inner selector adds its units behind them, and those
    /// that fail Keeps are then squeezed out without a second list.
    /// </summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities context)
    {
        int start = selected.Count, end = start;
        entities.CollectUnits(selected, context, selectionType, unique);
        // The write index end never passes the read index i, so no unread entry is overwritten.
        // With X already present and A, B, C collected, start is 1; if B fails, A stays at 1, C
        // moves to 2 and end becomes 3.
        for (int i = start; i < selected.Count; i++)
            if (selected[i] is { } unit && Keeps(unit))
                selected[end++] = unit;
        // Cuts off the leftovers behind the last kept entry; in the example above, the old C at
        // index 3.
        selected.Truncate(end);
    }

    /// <summary>
    /// Decides about one collected entry, which is never null. If the subclass passes unique as
    /// false, the entry may be something that refers to a unit, such as its tile, so such overrides
    /// must resolve it with GetUnit first.
    /// </summary>
    protected abstract bool Keeps(IEntity unit);
}

/// <summary>
/// Collects with UnitSelectionType.Any, because a selection limited to living units would drop the
/// dead before Keeps could see them.
/// </summary>
public sealed class DeadUnitsSelector(IMatchState state, ITargetsSelector entities) : UnitFilterSelector(state, entities, UnitSelectionType.Any, true)
{
    protected override bool Keeps(IEntity unit) => !unit.IsAlive(State);
}

public sealed class HealableUnitsSelector(IMatchState state, IAttackQuery query, ITargetsSelector entities, HealScope scope)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAliveAndTargetable, true)
{
    /// <summary>
    /// The scope decides together with removeEffects what counts as healable; the rule itself lives
    /// in the attack query, not here.
    /// </summary>
    protected override bool Keeps(IEntity unit) => query.EntityCanBeHealed(unit, scope, removeEffects: true);
}

public sealed class RepairableUnitsSelector(
    IMatchState state, IAttackQuery query, ITargetsSelector entities, HealScope scope,
    UnitSelectionType unitsToTarget = UnitSelectionType.OnlyAliveAndTargetable) : UnitFilterSelector(state, entities, unitsToTarget, true)
{
    /// <summary>
    /// Unlike the healing filter, this one asks for missing stats and passes removeEffects as
    /// false.
    /// </summary>
    protected override bool Keeps(IEntity unit) => query.EntityCanBeRepaired(unit, scope, hasStatsMissing: true, removeEffects: false);
}

public sealed class MechanicalUnitsSelector(IMatchState state, ITargetsSelector entities, UnitSelectionType selectionType)
    : UnitFilterSelector(state, entities, selectionType, true)
{
    protected override bool Keeps(IEntity unit) => unit.IsMechanical();
}

public sealed class UnitsWithFlagSelector(
    IMatchState state, ITargetsSelector entities, UnitFlag flag, bool shouldHave,
    UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable) : UnitFilterSelector(state, entities, selectionType, true)
{
    /// <summary>
    /// Comparing with shouldHave makes one class serve both directions: false selects the units
    /// that lack the flag.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.HasFlag(flag) == shouldHave;
}

public sealed class UnitsWithTraitSelector(
    IMatchState state, ITargetsSelector entities, UnitTrait trait, bool shouldHave, UnitSelectionType selectionType)
    : UnitFilterSelector(state, entities, selectionType, true)
{
    /// <summary>
    /// With shouldHave false, a unit having the trait gives true == false and is dropped, while a
    /// unit lacking it is kept.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.HasTrait(trait) == shouldHave;
}

public sealed class UnitsFromFactionSelector(
    IMatchState state, ITargetsSelector entities, string? factionId, bool shouldBelong, UnitSelectionType unitSelectionType)
    : UnitFilterSelector(state, entities, unitSelectionType, true)
{
    /// <summary>
    /// With shouldBelong false this selects the units outside the faction.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.HasFaction(factionId) == shouldBelong;
}

public sealed class UnitsFromTeamSelector(IMatchState state, ITargetsSelector entities, TeamId team, UnitSelectionType selectionType)
    : UnitFilterSelector(state, entities, selectionType, true)
{
    /// <summary>
    /// Uses the team the unit has at this moment, so a unit that changes sides changes its result
    /// as well.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.GetCurrentTeamId(State) == team;
}

/// <summary>The units of the first entity's player.</summary>
public sealed class UnitsFromPlayerSelector(IMatchState state, ITargetsSelector entities, ITargetsSelector player, UnitSelectionType selectionType)
    : TargetsSelector(state)
{
    /// <summary>
    /// The reference is resolved first, and without one the result is empty and entities is not
    /// evaluated. Units are matched by their current player and listed once.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities context = default)
    {
        if (player.SelectFirst(context) is not { } reference) return [];
        var playerId = reference.GetCurrentPlayerId(State);
        var units = new List<IEntity>();
        foreach (var unit in entities.SelectUniqueUnits(context, selectionType))
            if (unit.GetCurrentPlayerId(State) == playerId)
                units.Add(unit);
        return units;
    }
}

/// <summary>The friends or the enemies of a unit. A friend with an enemy's shield counts as both.</summary>
public sealed class UnitsByTeamSelector(
    IMatchState state, ITargetsSelector referenceUnit, ITargetsSelector entities, bool friendly, UnitSelectionType selectionType) : CollectingSelector(state)
{
    /// <summary>
    /// Handles units and machines alike. Without a reference actor it adds nothing and leaves the
    /// list as it was. Otherwise it compacts the newly added entries in place, keeping those before
    /// start untouched.
    /// </summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities context)
    {
        if (referenceUnit.SelectActor(context, UnitSelectionType.Any) is not { } reference) return;
        int start = selected.Count, end = start;
        entities.CollectActors(selected, context, selectionType, unique: false);
        for (int i = start; i < selected.Count; i++)
        {
            // Friendship is judged on the unit or machine behind the entry, but the entry itself
            // is kept, so a selected tile stays a tile in the result.
            if (selected[i].GetUnitOrMachine(State) is not { } other) continue;
            bool isFriend = reference.IsFriend(other, State);
            // For friendly, only isFriend matters. For enemies, non-friends pass, and so does a
            // friend whose shield comes from the enemy.
            if (isFriend == friendly || (!friendly && other.HasEnemyShield())) selected[end++] = selected[i];
        }
        selected.Truncate(end);
    }
}

/// <summary>The units with any of the affinities. A unit with several of them is selected several times.</summary>
public sealed class UnitsWithAffinitySelector(IMatchState state, ITargetsSelector entities, List<UnitAffinity> affinities) : TargetsSelector(state)
{
    /// <summary>
    /// A copy, so later changes to the caller's list do not affect the selector.
    /// </summary>
    private readonly List<UnitAffinity> _affinities = [.. affinities];

    public UnitsWithAffinitySelector(IMatchState state, ITargetsSelector entities, UnitAffinity affinity) : this(state, entities, [affinity]) { }

    public override List<IEntity> Select(in AbilityEntities context = default)
    {
        var selected = new List<IEntity>();
        // Adds the entity once per matching affinity: a unit with two of three requested
        // affinities appears twice, which callers can use as a weight. An affinity listed twice
        // also counts twice.
        foreach (var entity in entities.SelectAllUnits(context))
            foreach (var affinity in _affinities)
                if (entity.GetUnit(State)?.HasAffinity(affinity) == true)
                    selected.Add(entity);
        return selected;
    }
}

/// <summary>The units that own, or are affected by, an effect that counts as positive or negative.</summary>
public sealed class UnitsWithEffectsOfTypeSelector(
    IMatchState state, IEffectsDatabase effectsDatabase, ITargetsSelector entities, UnitEffectType effectType)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAliveAndTargetable, true)
{
    /// <summary>
    /// The effects database is needed to tell whether an effect counts as positive or negative.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.HasEffectOfType(State, effectsDatabase, effectType);
}

/// <param name="friendly">Whether the shield must come from the unit's own side; null for any shield.</param>
/// <param name="source">The ability that the shield must come from; null for any.</param>
public sealed class UnitsWithShieldSelector(IMatchState state, ITargetsSelector entities, bool? friendly, TriggeredAbilityType? source)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAliveAndTargetable, false)
{
    /// <summary>
    /// The entry must lead to a unit whose shield component currently has a shield; the component
    /// alone is not enough. Only then are side and source compared, and a null for either skips
    /// that test. The source is cast because the shield stores its origin as an AbilityOrEffect.
    /// </summary>
    protected override bool Keeps(IEntity entity) =>
        entity.GetUnit(State) is { } unit && unit.TryGetComponent(out ShieldComponent? shield) && shield.HasShield &&
        (friendly == null || shield.Friendly == friendly) && (source is not { } type || shield.Source == (AbilityOrEffect)type);
}

public sealed class UnitsWithStatBiggerThanSelector(
    IMatchState state, ITargetsSelector entities, StatType statType, StatPart statPart, IAmountFormula amount) : CollectingSelector(state)
{
    /// <summary>
    /// The limit is calculated once, before collecting, and applies to the whole selection. A unit
    /// can appear several times, once for each entry that refers to it.
    /// </summary>
    public override void Collect(List<IEntity> selected, in AbilityEntities context)
    {
        int limit = amount.Calculate(context);
        int start = selected.Count, end = start;
        entities.CollectUnits(selected, context, UnitSelectionType.OnlyAliveAndTargetable, unique: false);
        // Strictly greater: with a limit of 3, a stat of 4 passes and a stat of 3 does not.
        for (int i = start; i < selected.Count; i++)
            if (selected[i].GetUnit(State) is { } unit && unit.GetStat(statType, statPart) > limit)
                selected[end++] = selected[i];
        selected.Truncate(end);
    }
}

/// <summary>The units with the id, whatever their level.</summary>
public sealed class UnitsWithIdSelector(
    IMatchState state, ITargetsSelector entities, IStringFormula unitId, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : TargetsSelector(state)
{
    /// <summary>
    /// If the formula yields no id, the result is empty and the entities are not evaluated.
    /// Otherwise the inner order and repeats are preserved, since FindAll only leaves entries out.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities context = default) =>
        unitId.Calculate(context)?.Value is { } id
            ? entities.SelectAllUnits(context, selectionType).FindAll(entity => entity.GetUnit(State).HasUnitId(id, State))
            : [];
}

/// <summary>The units with this visual id.</summary>
public sealed class UnitsWithVisualIdSelector(
    IMatchState state, ITargetsSelector entities, IStringFormula unitId, UnitSelectionType selectionType = UnitSelectionType.OnlyAliveAndTargetable)
    : TargetsSelector(state)
{
    /// <summary>
    /// Works like the selection by unit id, but matches the visual id, which is a separate lookup
    /// on the unit.
    /// </summary>
    public override List<IEntity> Select(in AbilityEntities context = default) =>
        unitId.Calculate(context)?.Value is { } id
            ? entities.SelectAllUnits(context, selectionType).FindAll(entity => entity.GetUnit(State).HasVisualUnitId(id, State))
            : [];
}

public sealed class UnitsWithTriggeredAbilitySelector(IMatchState state, ITargetsSelector units, TriggeredAbilityType triggeredAbilityType)
    : UnitFilterSelector(state, units, UnitSelectionType.OnlyAliveAndTargetable, false)
{
    /// <summary>
    /// An entry without a unit gives null, and null == true is false, so it is dropped rather than
    /// causing an exception.
    /// </summary>
    protected override bool Keeps(IEntity entity) => entity.GetUnit(State)?.HasTriggeredAbility(triggeredAbilityType) == true;
}

public sealed class UnitsWithActiveAbilityUsedSelector(IMatchState state, ITargetsSelector entities)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAliveAndTargetable, true)
{
    /// <summary>
    /// Reads the unit directly, without GetUnit, because unique is true here and the collected
    /// entries are the units themselves.
    /// </summary>
    protected override bool Keeps(IEntity unit) => unit.UsedUpActiveAbility();
}

/// <summary>The units with a weapon whose range is within the bounds. Without a minimum, a weapon without a range counts too.</summary>
public sealed class UnitsWithWeaponsSelector(IMatchState state, ITargetsSelector entities, int? minRange, int? maxRange)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAlive, false)
{
    /// <summary>
    /// One weapon must satisfy both bounds. With bounds 2 to 4, ranges 1 and 5 do not qualify
    /// together, while a single 3 does. A unit without weapons is dropped.
    /// </summary>
    protected override bool Keeps(IEntity entity)
    {
        if (entity.GetUnit(State) is not { } unit) return false;
        foreach (var weapon in unit.GetComponent<WeaponsComponent>().Weapons)
            if ((minRange == null || weapon.Range >= minRange) && !(weapon.Range > maxRange))
                return true;
        return false;
    }
}

/// <summary>The units without a ranged weapon.</summary>
public sealed class UnitsWithoutWeaponsSelector(IMatchState state, ITargetsSelector entities)
    : UnitFilterSelector(state, entities, UnitSelectionType.OnlyAlive, false)
{
    /// <summary>
    /// Looks at the unit behind the entry, so a unit reached through several tiles is kept once for
    /// each of them.
    /// </summary>
    protected override bool Keeps(IEntity entity) => !entity.GetUnit(State).HasRangedWeapon();
}

/// <param name="withoutLevel">Whether the unit's level is ignored.</param>
public sealed class IsUnitWIthIdTrigger(ITargetsSelector unit, string id, bool withoutLevel) : AbilityTrigger
{
    /// <summary>
    /// Accepts a unit in any state, dead ones included, and is false when none is selected. The id
    /// must be written in the matching form: with withoutLevel set, an id that includes a level
    /// cannot match.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectUnit(entities, UnitSelectionType.Any) is { } selected && (withoutLevel ? selected.GetUnitIdWithoutLevel() : selected.GetUnitId()) == id;
}

public sealed class IsUnitWithVisualIdTrigger(ITargetsSelector unit, string id) : AbilityTrigger
{
    /// <summary>
    /// Without a selected unit the left side is null, which does not equal a non-null id, so the
    /// trigger stays quiet.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities entities, EventTriggerType triggerType) =>
        unit.SelectUnit(entities, UnitSelectionType.Any)?.GetVisualUnitId() == id;
}

public sealed class UnitsWithStatEqualToTrigger(ITargetsSelector entities, StatType statType, StatPart statPart, IAmountFormula amount) : AbilityTrigger
{
    /// <summary>
    /// Tests only the single unit that SelectUnit returns, and for exact equality. The amount is
    /// calculated only once a unit has been found; without one the trigger is false.
    /// </summary>
    public override bool ShouldTrigger(in AbilityEntities context, EventTriggerType triggerType) =>
        entities.SelectUnit(context) is { } unit && unit.GetStat(statType, statPart) == amount.Calculate(context);
}
