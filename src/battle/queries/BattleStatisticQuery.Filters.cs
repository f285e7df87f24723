/*
 * Works out the statistics that depend on filters: which enemies were defeated and by whom, and
 * how much damage, hits, attacks, overkills and blocks the player's side has dealt or made. The
 * totals start in Total, which picks a list of units by FilterOption and sums a per-unit method;
 * that method calls itself for child units through OfChildren. UnitMatches and
 * DefeatCircumstanceMatches decide what counts. A null filter or filter list there lets everything
 * through, and a filter type without an implementation is logged and lets through as well.
 */
using KalnCore;

namespace KalnBattle;

// Statistics with filters: defeated units, and the damage that the player's units have dealt
public sealed partial class BattleStatisticQuery
{
    /// <summary>Whether the unit matches all filters.</summary>
    public bool UnitMatches(IEntity? entity, List<IUnitFilter>? unitFilters) => unitFilters == null || unitFilters.TrueForAll(filter => UnitMatches(entity, filter));

    /// <summary>Whether the unit matches the filter. A missing unit can match only filters by player and team, as a part of the environment.</summary>
    public bool UnitMatches(IEntity? entity, IUnitFilter unitFilter)
    {
        // These cases must stay ahead of the null check below, because a missing unit still gets a
        // player or team id to compare. Moved after it, a death without a killer could never match
        // a filter such as "not from player X".
        switch (unitFilter)
        {
            case UnitFromPlayersFilter filter: return filter.PossiblePlayerIds.Contains(entity.GetOriginalPlayerIdOrEnviromnent(_state));
            case UnitNotFromPlayersFilter filter: return !filter.DisallowedPlayerIds.Contains(entity.GetOriginalPlayerIdOrEnviromnent(_state));
            case UnitFromTeamsFilter filter: return filter.PossibleTeamIds.Contains(entity.GetOriginalTeamId(_state));
            case UnitNotFromTeamsFilter filter: return !filter.DisallowedTeamIds.Contains(entity.GetOriginalTeamId(_state));
            // These types return before the null check, so they let even a missing unit through. A
            // type that only reaches the default arm of the second switch returns false for null
            // and true otherwise.
            case UnitAtMinimumRarityFilter or UnitAtMinimumProgressionIndexFilter or UnitAtMinimumXpLevelFilter or UnitAtMinimumRankFilter:
                return LogUnknown();
        }
        // From here on a missing killer matches nothing, so it is not credited to a class, trait
        // or faction.
        if (entity == null) return false;
        // The first matching arm wins, so the arm for UseUnitConfigInsteadOfUnitEntity has to
        // precede the general one for the same type. Missing data lets a unit through in two arms:
        // an entity without a UnitComponent passes a class filter, and a unit without a
        // configuration passes the damage profile filter that asks for it.
        return unitFilter switch
        {
            UnitOrMachineFilter filter => filter.IsUnit() && entity.IsUnit() || filter.IsMachine() && entity.IsMachine(),
            UnitWithAffinityFilter filter => entity.GetAffinity() == filter.Affinity,
            UnitWithClassFilter filter => !entity.TryGetComponent(out UnitComponent? unit) || unit.Class == filter.Class,
            UnitWithQuestUnitIdFilter filter => entity.GetQuestUnitId() == filter.UnitId,
            UnitWithoutTraitFilter filter => !entity.HasTrait(filter.Trait),
            UnitWithTraitFilter filter => entity.HasTrait(filter.Trait),
            UnitWithFactionTraitFilter filter => entity.HasTrait(filter.FactionTrait),
            UnitWithFactionFilter filter => entity.HasFaction(filter.FactionId),
            UnitWithDamageProfileFilter { UseUnitConfigInsteadOfUnitEntity: true } => GetUnit(entity) is not { } configuration || UnitMatches(configuration, unitFilter),
            UnitWithDamageProfileFilter filter => entity.HasDamageProfile(_battleConfig.GetAbilitiesDatabase(), filter.DamageProfile),
            _ => LogUnknown(),
        };

        // Returning true takes the unknown filter out of play: in a list checked with TrueForAll,
        // the other filters still decide.
        bool LogUnknown()
        {
            _logger.LogError(LogTopic.General, "BattleOutputQuery.UnitMatches: unitFilter of type {0} is not implemented!", unitFilter.GetType().Name);
            return true;
        }
    }

    /// <summary>Whether the configured unit matches the filter. Only filters by damage type can exclude it.</summary>
    public bool UnitMatches(UnitConfiguration unit, IUnitFilter? unitFilter) =>
        unitFilter is not UnitWithDamageProfileFilter filter || unit.HasDamageProfile(_battleConfig.GetAbilitiesDatabase(), filter.DamageProfile);

    /// <summary>
    /// Finds the first configuration with the entity's unit id by a linear search, and gives null
    /// when there is none.
    /// </summary>
    public UnitConfiguration? GetUnit(IEntity entity)
    {
        var id = entity.GetUnitId();
        return _battleConfig.GetUnits().Find(unit => unit.Id == id);
    }

    /// <summary>
    /// All filters must hold for the same circumstance; a null or empty list accepts it.
    /// </summary>
    public bool DefeatCircumstanceMatches(DefeatCircumstanceData data, List<IDefeatCircumstanceFilter>? filters) =>
        filters == null || filters.TrueForAll(filter => DefeatCircumstanceMatches(data, filter));

    /// <summary>
    /// Looks at the present state, so a revived unit gives false here and is only found by HasDied.
    /// The killer is looked up only when there is a filter, and a missing one is passed on to
    /// UnitMatches as null.
    /// </summary>
    public bool IsDead(IEntity unit, IUnitFilter? defeatedBy) =>
        unit.GetComponent<HealthComponent>().IsDead() && (defeatedBy == null || UnitMatches(unit.GetKiller(_state), defeatedBy));

    /// <summary>Whether the unit has died at least once, even if it was revived.</summary>
    public bool HasDied(IEntity unit, IUnitFilter? defeatedBy) =>
        unit.GetComponent<HealthComponent>().HasDiedOnce && (defeatedBy == null || unit.GetKillers(_state).Any(killer => UnitMatches(killer, defeatedBy)));

    public bool HasFled(IEntity unit, IUnitFilter? defeatedBy) =>
        unit.HasFled() && (defeatedBy == null || UnitMatches(unit.GetFleeTriggerer(_state), defeatedBy));

    /// <summary>
    /// The three tests are joined in one condition, so an enemy that died, was revived and then
    /// fled is listed once. The result holds unit ids, not entity ids: two defeated enemies with
    /// the same unit id give it twice, and GetDefeatedUnitsCount relies on these repeats.
    /// </summary>
    public List<string> GetIdsOfDefeatedUnits(IUnitFilter? defeatedBy = null) => _query.GetAllEnemies_maybeDead()
        .FindAll(enemy => IsDead(enemy, defeatedBy) || HasDied(enemy, defeatedBy) || HasFled(enemy, defeatedBy)).ConvertAll(enemy => enemy.GetUnitId());

    public int GetDefeatedUnitsCount(IUnitFilter? defeatedBy = null) => GetIdsOfDefeatedUnits(defeatedBy).Count;

    /// <summary>
    /// Here the filters apply to the attackers, and their counters are added up: a unit with 2
    /// kills that made 1 enemy flee adds 3. The overload with defeat filters goes through the
    /// enemies instead.
    /// </summary>
    public int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IUnitFilter>? unitFilters) => _query.GetAllUnitsAndMachinesOfPlayer_maybeDead()
        .Sum(unit => GetAmountOfUnitsKilledByUnitOrMachine(unit, unitFilters) + GetAmountOfUnitsMadeFleeByUnitOrMachine(unit, unitFilters));

    /// <summary>
    /// The component is read only after the unit has matched, and it must exist then.
    /// </summary>
    public int GetAmountOfUnitsKilledByUnitOrMachine(IEntity unit, List<IUnitFilter>? unitFilters) =>
        UnitMatches(unit, unitFilters) ? unit.GetBaseUnitComponent()!.TotalUnitsKilled : 0;

    public int GetAmountOfUnitsMadeFleeByUnitOrMachine(IEntity unit, List<IUnitFilter>? unitFilters) =>
        UnitMatches(unit, unitFilters) ? unit.GetBaseUnitComponent()!.TotalUnitsMadeFlee : 0;

    /// <summary>
    /// Counts enemies and not events, so one that has both died and fled counts once.
    /// </summary>
    public int GetAmountOfUnitsDefeatedByUnitsAndMachines(List<IDefeatCircumstanceFilter>? defeatFilters) => _query.GetAllEnemies_maybeDead()
        .Count(enemy => WasUnitKilledInCircumstance(enemy, defeatFilters) || WasUnitMadeFleeByCircumstance(enemy, defeatFilters));

    /// <summary>
    /// One recorded death must meet all filters by itself. If one death fits only the first filter
    /// and another only the second, the result is false. Without any recorded death it is false
    /// even when the filters are null.
    /// </summary>
    public bool WasUnitKilledInCircumstance(IEntity unit, List<IDefeatCircumstanceFilter>? defeatFilters) =>
        unit.GetComponent<UnitComponent>().DeathCircumstances.Exists(data => DefeatCircumstanceMatches(data, defeatFilters));

    public bool WasUnitMadeFleeByCircumstance(IEntity unit, List<IDefeatCircumstanceFilter>? defeatFilters) =>
        unit.GetComponent<UnitComponent>().FleeCircumstances.Exists(data => DefeatCircumstanceMatches(data, defeatFilters));

    public int GetAmountOfUnitsAndMachinesDeployed(List<IUnitFilter>? unitFilters) =>
        _query.GetMainUnitsAndMachinesOfPlayer_maybeDead().Count(unit => UnitMatches(unit, unitFilters));

    /// <summary>
    /// Every option but IncludeAllUnitsAndMachinesOfPlayer starts from the heroes and machines.
    /// With IncludeAttackerChildren the summoned units are then reached from their parents;
    /// starting from the full list as well would count them twice.
    /// </summary>
    public List<IEntity> GetUnitsAndMachinesFromFilter(DamageEventFilters filters) =>
        filters.FilterOption == FilterOptions.IncludeAllUnitsAndMachinesOfPlayer
            ? _query.GetAllUnitsAndMachinesOfPlayer_maybeDead() : _query.GetMainUnitsAndMachinesOfPlayer_maybeDead();

    public int GetTotalDamageDealtByUnitsAndMachines(DamageEventFilters filters) => Total(filters, GetTotalDamageDealtByUnit);
    public int GetTotalHitsDealtByUnitsAndMachines(DamageEventFilters filters) => Total(filters, GetTotalHitsDealtByUnitOrMachine);
    public int GetTotalAttacksDealtByUnitsAndMachines() => Total(DamageEventFilters.Default, GetTotalAttacksDealtByUnit);
    public int GetTotalOverKillsDealtByUnitsAndMachines() => Total(DamageEventFilters.Default, GetTotalOverKillsDealtByUnitOrMachine);

    /// <summary>
    /// The with expression makes a copy, so the shared Default keeps its own filters.
    /// </summary>
    public int GetTotalBlocksMadeByUnitsAndMachines(List<IUnitFilter>? unitFilters) =>
        Total(DamageEventFilters.Default with { AttackerFilters = unitFilters }, GetTotalBlocksMadeByUnit);

    /// <summary>The damage of the unit and the units it has summoned. These count even if the unit itself does not match.</summary>
    public int GetTotalDamageDealtByUnit(IEntity unit, DamageEventFilters filters)
    {
        // Taken before the match check, unlike in OwnAndChildren. If a unit with 10 damage fails
        // the filter and its child with 30 passes, the result is 30.
        var damage = OfChildren(unit, filters, GetTotalDamageDealtByUnit);
        if (!UnitMatches(unit, filters.AttackerFilters) || unit.GetBaseUnitComponent() is not { } component) return damage;
        foreach (var (targetId, data) in component.ActionsOverUnitsByEntityId)
        {
            // Actions are stored by target id. A target that the state no longer finds is skipped,
            // even when there are no target filters.
            if (_state.Get(targetId) is not { } target || !UnitMatches(target, filters.TargetFilters)) continue;
            damage += filters.DamageFilter is { } filter ? GetFilteredDamage(filter, data) : GetUnfilteredDamage(data);
        }
        return damage;
    }

    /// <summary>
    /// Uses the attacker and damage filters, but does not read TargetFilters.
    /// </summary>
    public int GetTotalHitsDealtByUnitOrMachine(IEntity unit, DamageEventFilters filters) => OwnAndChildren(
        unit, filters, GetTotalHitsDealtByUnitOrMachine,
        component => component.ActionsOverUnitsByEntityId.Values.Sum(data => filters.DamageFilter is { } filter ? GetFilteredHits(filter, data) : data.hitsDealt));

    public int GetTotalAttacksDealtByUnit(IEntity unit, DamageEventFilters filters) =>
        OwnAndChildren(unit, filters, GetTotalAttacksDealtByUnit, component => component.TotalAttacksMade);

    /// <summary>
    /// Only a UnitComponent has a block counter, so a machine adds 0 of its own while its children
    /// can still add theirs.
    /// </summary>
    public int GetTotalBlocksMadeByUnit(IEntity unit, DamageEventFilters filters) =>
        OwnAndChildren(unit, filters, GetTotalBlocksMadeByUnit, component => component is UnitComponent blocking ? blocking.TotalBlocksMade : 0);

    /// <summary>
    /// Counts targets, not blows, since there is one entry per target: a unit that overkilled 2
    /// targets gives 2.
    /// </summary>
    public int GetTotalOverKillsDealtByUnitOrMachine(IEntity unit, DamageEventFilters filters) => OwnAndChildren(
        unit, filters, GetTotalOverKillsDealtByUnitOrMachine, component => component.ActionsOverUnitsByEntityId.Values.Count(data => data.overkilledByUnit));

    public static int GetUnfilteredDamage(ActionsOverUnitData data) => data.armorDamageDealtByType.Values.Sum() + data.healthDamageDealtByType.Values.Sum();

    /// <summary>
    /// A damage type that was never dealt adds 0: with 30 armor damage of a type and no entry for
    /// health, the result is 30. A null or unknown filter gives 0 without a log entry, whereas an
    /// unknown unit filter lets everything through.
    /// </summary>
    public static int GetFilteredDamage(IDamageFilter? damageFilter, ActionsOverUnitData data) => damageFilter switch
    {
        AbilityDamageFilter => data.damageDealtByAbilities,
        CriticalDamageFilter => data.damageDealtByCrits,
        DamageTypeFilter filter =>
            data.armorDamageDealtByType.GetValueOrDefault(filter.DamageType) + data.healthDamageDealtByType.GetValueOrDefault(filter.DamageType),
        DamageProfileTypeFilter filter =>
            data.armorDamageDealtByProfileType.GetValueOrDefault(filter.DamageProfileType) +
            data.healthDamageDealtByProfileType.GetValueOrDefault(filter.DamageProfileType),
        _ => 0,
    };

    /// <summary>The number of hits that match the filter. Only critical hits are counted separately, so any other filter gives 0.</summary>
    public static int GetFilteredHits(IDamageFilter damageFilter, ActionsOverUnitData data) => damageFilter is CriticalDamageFilter ? data.criticalHitsDealt : 0;

    private bool DefeatCircumstanceMatches(DefeatCircumstanceData data, IDefeatCircumstanceFilter defeatFilter)
    {
        switch (defeatFilter)
        {
            case DefeatByDamageProfileFilter filter: return data.DamageProfile == filter.DamageProfile;
            // The comparison is strict, so an attacker on the same elevation does not match.
            case DefeatFromHigherElevationFilter: return data.AttackerElevation > data.DefeatedUnitElevation;
            default:
                _logger.LogError(
                    LogTopic.General, "BattleOutputQuery.DefeatCircumstanceMatches: filter of type {0} is not implemented!", defeatFilter.GetType().Name);
                return true;
        }
    }

    /// <summary>
    /// Only picks the starting units. The filters go on unchanged, so ofUnit has to check the
    /// attacker and add the children itself.
    /// </summary>
    private int Total(DamageEventFilters filters, Func<IEntity, DamageEventFilters, int> ofUnit) =>
        GetUnitsAndMachinesFromFilter(filters).Sum(unit => ofUnit(unit, filters));

    /// <summary>
    /// The caller passes itself as ofUnit, which makes the recursion run down the tree of children.
    /// A unit that does not match cuts off its whole branch: with 4 hits of its own and 3 of a
    /// matching child the result is 7, but 0 if the parent fails.
    /// </summary>
    private int OwnAndChildren(IEntity unit, DamageEventFilters filters, Func<IEntity, DamageEventFilters, int> ofUnit, Func<BaseUnitComponent, int> own) =>
        UnitMatches(unit, filters.AttackerFilters) && unit.GetBaseUnitComponent() is { } component ? own(component) + OfChildren(unit, filters, ofUnit) : 0;

    /// <summary>
    /// Any other option gives 0 and so stops the recursion at the unit itself.
    /// </summary>
    private int OfChildren(IEntity unit, DamageEventFilters filters, Func<IEntity, DamageEventFilters, int> ofUnit) =>
        filters.FilterOption == FilterOptions.IncludeAttackerChildren ? unit.GetChildrenUnits(_state).Sum(child => ofUnit(child, filters)) : 0;
}
