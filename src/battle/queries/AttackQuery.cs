/*
 * Answers what a unit could hit with its active abilities: whether a target is valid, which
 * targets exist, which tiles are in reach and where best to stand. Initialize must run first,
 * because it fills fields that the queries read. A typical query looks up the unit's entry for the
 * ability, returns a negative or empty answer when the entry rules it out, and otherwise asks the
 * ability inside SimulateEffects, so that the answer fits the assumed position. Queries over
 * several positions combine the answers for single positions, in one go or step by step. Caches
 * belong to the caller and are passed in.
 */
using KalnCore;

namespace KalnBattle;

/// <summary>
/// Checks whether a unit has an ability and can use it now, and then asks the ability itself. The ability is asked in a simulation, with all effects that the unit would have at the position.
/// </summary>
public partial class AttackQuery(IMatchState state, IKalnLogger logger, bool canUseAbilitiesMultipleTimesPerTurn) : IAttackQuery
{
    private readonly bool _canUseAbilitiesMultipleTimesPerTurn = canUseAbilitiesMultipleTimesPerTurn;
    private readonly IMatchState _state = state;
    private readonly IKalnLogger _logger = logger;
    /// <summary>
    /// The null! only quiets the nullability check: this field and the next two hold null until
    /// Initialize has run, and a query that uses them earlier throws.
    /// </summary>
    private IAbilitiesDatabase _abilities = null!;
    private IUtility _movementSuggestionUtility = null!;
    private IOperationProcessor _processor = null!;

    public void Initialize(IAbilitiesDatabase abilities, IUtility movementSuggestionUtility, IOperationProcessor processor)
    {
        _abilities = abilities;
        _movementSuggestionUtility = movementSuggestionUtility;
        _processor = processor;
    }

    /// <summary>
    /// A boss that still has its turn and its ability counts as able to attack without a look at
    /// tiles or targets. For other units the tiles are first turned into whole unit positions,
    /// since a unit may cover several tiles.
    /// </summary>
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit, OrderedSet<IEntity> possibleUnitTiles)
    {
        if (unit.HasFlag(UnitFlag.TurnFinished) || unit.HasFlag(UnitFlag.ActiveAbilityUsed)) return false;
        return unit.IsBoss() || HasValidTargetsWithAnyAbility(unit, unit.GetUnitPositionsAtTiles(possibleUnitTiles, _state));
    }

    /// <summary>
    /// Passes no positions, so the abilities are asked with the null position instead of a tile.
    /// </summary>
    public bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit) =>
        !unit.HasFlag(UnitFlag.TurnFinished) && !unit.HasFlag(UnitFlag.ActiveAbilityUsed) && HasValidTargetsWithAnyAbility(unit, []);

    /// <summary>
    /// The entry is checked before the simulation starts, so an ability that the unit lacks or
    /// cannot use now costs no simulation.
    /// </summary>
    public bool HasValidTargets(IEntity attacker, UnitPosition attackerPosition, ActiveAbilityType abilityType)
    {
        if (GetUsableEntry(attacker, abilityType) == null) return false;
        var ability = _abilities.GetActive(abilityType);
        return _processor.SimulateEffects(attacker, attackerPosition, () => ability.HasValidTargets(attacker, attackerPosition));
    }

    /// <summary>
    /// A true answer lets a caller skip the search for targets. False promises nothing: it is also
    /// returned when the unit lacks the ability or cannot use it now. No position is involved, so
    /// the ability is asked without a simulation.
    /// </summary>
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity attacker, ActiveAbilityType abilityType)
    {
        if (abilityType == ActiveAbilityType.None) return true;
        return GetUsableEntry(attacker, abilityType) != null && _abilities.GetActive(abilityType).IsGuaranteedToHaveNoValidTargetsOnBoard(attacker);
    }

    public IEnumerator<ValidTargets?> GetValidTargetsInSteps(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType) =>
        GetValidTargetsInSteps(possiblePositions, position => GetValidTargets(unit, position, abilityType));

    /// <summary>
    /// Runs all steps at once, for callers that cannot wait over several frames.
    /// </summary>
    public ValidTargets GetValidTargets(IEntity unit, OrderedSet<UnitPosition> possiblePositions, ActiveAbilityType abilityType) =>
        GetLast(GetValidTargetsInSteps(unit, possiblePositions, abilityType));

    /// <summary>
    /// The base of the other target searches. None is an ordinary question and gives an empty
    /// answer silently, while an ability that the unit does not have is logged as an error before
    /// the empty answer. The entry comes from GetEntry, so CanCurrentlyBeUsed plays no part here.
    /// </summary>
    public ValidTargets GetValidTargets(IEntity unit, UnitPosition from, ActiveAbilityType abilityType)
    {
        if (abilityType == ActiveAbilityType.None) return new();
        if (GetEntry(unit, abilityType) is not { } entry)
        {
            _logger.Log($"unit: {unit.Id} does not have an ability of the type {abilityType}", LogTopic.BattleLogic, LogLevel.Error);
            return new();
        }
        if (IsAlreadyUsedThisTurn(abilityType, entry)) return new();
        var ability = _abilities.GetActive(abilityType);
        return _processor.SimulateEffects(unit, from, () => ability.GetValidTargets(unit, from));
    }

    /// <summary>The cached answer as a copy, which the caller may change.</summary>
    public ValidTargets GetValidTargetsWithCache(
        IEntity unit, UnitPosition from, ActiveAbilityType abilityType, Dictionary<ValidTargetsKey, ValidTargets> validTargetsCache) =>
        new(GetRememberedValidTargets(unit, from, abilityType, validTargetsCache));

    public ValidTargets GetValidTargetsWithCache(
        IEntity unit, OrderedSet<UnitPosition> possibleUnitTiles, ActiveAbilityType abilityType, Dictionary<ValidTargetsKey, ValidTargets> validTargetsCache) =>
        GetLast(GetValidTargetsInStepsWithCache(unit, possibleUnitTiles, abilityType, validTargetsCache));

    /// <summary>
    /// Merges copies of the remembered answers into a fresh result, so the entries in the cache
    /// stay as they were.
    /// </summary>
    public IEnumerator<ValidTargets?> GetValidTargetsInStepsWithCache(
        IEntity unit, OrderedSet<UnitPosition> possibleUnitTiles, ActiveAbilityType abilityType, Dictionary<ValidTargetsKey, ValidTargets> validTargetsCache) =>
        GetValidTargetsInSteps(possibleUnitTiles, position => GetValidTargetsWithCache(unit, position, abilityType, validTargetsCache));

    /// <summary>The cached answer itself, which must not be changed. It saves the allocation of a copy.</summary>
    internal ValidTargets GetRememberedValidTargets(
        IEntity unit, UnitPosition from, ActiveAbilityType abilityType, Dictionary<ValidTargetsKey, ValidTargets> validTargetsCache)
    {
        // The key holds unit, position and ability but nothing about the state of the match. The
        // caller must therefore drop the cache once something changes that could alter the
        // targets.
        var key = new ValidTargetsKey(unit.Id, from, abilityType);
        if (!validTargetsCache.TryGetValue(key, out var targets))
        {
            targets = GetValidTargets(unit, from, abilityType);
            // Empty answers are stored as well, so a position without targets is searched just
            // once per cache.
            validTargetsCache[key] = targets;
        }
        return targets;
    }

    public bool IsValidTarget(IEntity unit, UnitPosition from, IEntity target, ActiveAbilityType abilityType) =>
        GetInvalidTargetReason(unit, from, target, abilityType).IsValid();

    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, IEntity? attackerTile, IEntity? defender, ActiveAbilityType abilityType) =>
        GetInvalidTargetReason(attacker, new UnitPosition(attackerTile), defender, abilityType);

    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, List<IEntity> attackerTiles, IEntity defender, ActiveAbilityType abilityType) =>
        GetInvalidTargetReason(attacker, new UnitPosition(attackerTiles), defender, abilityType);

    /// <summary>
    /// The reasons are tested in a fixed order: first whether the request makes sense at all, then
    /// the limit per turn, and last the ability's own rules in the simulation. The first broken
    /// rule is the one reported.
    /// </summary>
    public IBrokenTargetingRule GetInvalidTargetReason(IEntity attacker, UnitPosition attackerPosition, IEntity? defender, ActiveAbilityType abilityType)
    {
        // The && binds tighter than the ||, so the second half means that a damaged machine is
        // refused every ability except its primary one.
        if (GetUsableEntry(attacker, abilityType) is not { } entry || attacker.IsDamagedMachine() && abilityType != attacker.GetMachinePrimaryAbilityType())
            return TargetingRule.ValidRequest.GenericBrokenTargetingRule();
        if (IsAlreadyUsedThisTurn(abilityType, entry)) return TargetingRule.AlreadyUseThisTurn.GenericBrokenTargetingRule();
        var ability = _abilities.GetActive(abilityType);
        return _processor.SimulateEffects(attacker, attackerPosition, () => ability.GetInvalidTargetReason(attacker, attackerPosition.Tiles, defender));
    }

    public IBrokenTargetingRule GetInvalidCasterReason(IEntity attacker, IEntity? attackerTile, ActiveAbilityType abilityType) =>
        GetInvalidCasterReason(attacker, new UnitPosition(attackerTile), abilityType);

    /// <summary>
    /// Asks whether the unit may cast from this position at all, without regard to a target. The
    /// ability sees just the main tile of the position.
    /// </summary>
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity unit, UnitPosition attackerPosition, ActiveAbilityType abilityType)
    {
        // The null test must stay first, because the later conditions read the unit. A unit on
        // several tiles is refused unless it has the Stationary trait.
        if (unit == null || unit.IsMultiTileUnit() && !unit.HasTrait(UnitTrait.Stationary) || GetUsableEntry(unit, abilityType) is not { } entry)
            return TargetingRule.ValidRequest.GenericBrokenTargetingRule();
        if (IsAlreadyUsedThisTurn(abilityType, entry)) return TargetingRule.AlreadyUseThisTurn.GenericBrokenTargetingRule();
        // An ability type without an implementation is reported as an invalid request here, rather
        // than failing inside the simulation.
        if (_abilities.GetActive(abilityType) is not { } ability) return TargetingRule.ValidRequest.GenericBrokenTargetingRule();
        return _processor.SimulateEffects(unit, attackerPosition, () => ability.GetInvalidCasterReason(unit, attackerPosition.MainTile));
    }

    /// <summary>The tile with the highest score, and the first one among equals; null when the target can be attacked from none.</summary>
    public IEntity? GetBestTileToAttackFrom(IEntity unit, OrderedSet<IEntity> possibleUnitTiles, IEntity target, ActiveAbilityType abilityType)
    {
        IEntity? best = null;
        var bestScore = Fix64.MinValue;
        foreach (var tile in possibleUnitTiles)
        {
            // The validity test comes before the scoring, so a tile from which the target cannot
            // be hit never competes, however good its score would be.
            if (GetInvalidTargetReason(unit, tile, target, abilityType).IsInvalid()) continue;
            var score = _movementSuggestionUtility.EvaluateMovement(new UtilityMovementCase(unit, tile, closestEnemy: target, abilityType, parent: null));
            // The strict comparison keeps the earlier tile on a tie: scores of 3, 5 and 5 select
            // the second tile. The null test lets the first valid tile win even if its score
            // equals Fix64.MinValue.
            if (best == null || score > bestScore) (best, bestScore) = (tile, score);
        }
        return best;
    }

    /// <summary>
    /// With the null position the unit does not count as moved, so abilities that begin with a
    /// charge stay in the result.
    /// </summary>
    public OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, bool includeNormalAttack) =>
        GetAllTilesInAbilityRange(unit, UnitPosition.NullPosition(), includeNormalAttack);

    /// <summary>
    /// Unites the ranges from all possible tiles. When footholds is given, it also learns which
    /// tiles are struck from which position, a link that the united set loses.
    /// </summary>
    public OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, OrderedSet<IEntity> possibleTiles, bool includeNormalAttack, Footholds? footholds = null)
    {
        OrderedSet<IEntity> tiles = [];
        foreach (var position in possibleTiles.ToUnitPositionList())
        {
            tiles.AddRange(GetAllTilesInAbilityRange(unit, position, includeNormalAttack, footholds));
        }
        return tiles;
    }

    public OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, OrderedSet<IEntity> possibleTiles, Footholds? footholds = null)
    {
        OrderedSet<IEntity> tiles = [];
        foreach (var position in possibleTiles.ToUnitPositionList())
        {
            // Each position gets its own simulation, because the effects on the unit may differ
            // from tile to tile.
            var struck = _processor.SimulateEffects(unit, position, () => GetAllTilesInNormalAttackRange(unit, position));
            footholds?.Add(position.MainTile, struck);
            tiles.AddRange(struck);
        }
        return tiles;
    }

    /// <summary>
    /// Starts no simulation around the range itself. A caller that wants the effects of the
    /// position to count must already be inside one, as the overload for several tiles is. A unit
    /// without a normal attack gets an empty set.
    /// </summary>
    public OrderedSet<IEntity> GetAllTilesInNormalAttackRange(IEntity unit, UnitPosition position) =>
        GetAllTilesInAbilityRange(unit, position, unit.GetComponent<ActiveAbilityComponent>().GetNormalAttack());

    /// <summary>
    /// Regular abilities are exempt, and so is everything when the match allows repeated use.
    /// Otherwise the count of ended turns stored at the last use is compared with the present one:
    /// stored 6 and present 6 blocks the ability, present 7 frees it. An ability without a stored
    /// turn is not blocked.
    /// </summary>
    internal bool IsAlreadyUsedThisTurn(ActiveAbilityType abilityType, ActiveAbility entry) =>
        !_canUseAbilitiesMultipleTimesPerTurn && !StaticBattleRules.ActiveAbility.IsRegularAbilityType(abilityType)
        && entry.UnresetedLastTurnUsed is { } turn && turn == _state.GetMatchTurn().GetAmountOfTurnsEnded(0);

    /// <summary>
    /// GetInvalidCasterReason stands last because it runs a simulation, which is skipped when one
    /// of the other two tests fails. Callers that are already simulating thereby nest a second
    /// simulation, which SimulateEffects has to support.
    /// </summary>
    internal bool CanUseAbility(IEntity unit, UnitPosition position, ActiveAbility entry, IActiveAbility ability) =>
        ability.CanStillBeUsed(unit, entry.AmountOfTimesUsed) && !ability.IsDisabled(unit)
        && GetInvalidCasterReason(unit, position, entry.AbilityName).IsValid();

    internal OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, UnitPosition position, ActiveAbility? entry)
    {
        if (entry == null || _abilities.GetActive(entry.AbilityName) is not { } ability || !CanUseAbility(unit, position, entry, ability)) return [];
        var tiles = ability.GetPossibleTargetTiles(unit, position.MainTile);
        // Extends the set that the ability returned, so GetPossibleTargetTiles must hand out a set
        // that nobody else relies on. The extra tiles may be null, which means there is nothing to
        // add.
        if (ability.GetPossibleAdditionalTargetTilesForDangerZone(unit, position.MainTile, tiles) is { } additional) tiles.AddRange(additional);
        return tiles;
    }

    private OrderedSet<IEntity> GetAllTilesInAbilityRange(IEntity unit, UnitPosition position, bool includeNormalAttack, Footholds? footholds = null)
    {
        // An empty position means that no move is assumed, so it does not count as moved.
        var hasMoved = !position.IsEmpty() && !unit.IsAt(position, _state);
        return _processor.SimulateEffects(unit, position, () =>
        {
            OrderedSet<IEntity> tiles = [];
            foreach (var entry in unit.GetComponent<ActiveAbilityComponent>().Abilities)
            {
                // A caller that leaves out the normal attack wants the tiles that are in danger now, so abilities that only announce an attack are left out, too.
                var ability = _abilities.GetActive(entry.AbilityName);
                // The two conditions are independent. The first applies when normal attacks are
                // left out; the second drops abilities that begin with a charge whenever the unit
                // is imagined away from its present place, even if normal attacks are wanted.
                if (!includeNormalAttack && (StaticBattleRules.ActiveAbility.IsRegularAttack(entry.AbilityName) || StaticBattleRules.ActiveAbility.OnlyAnnounces(entry.AbilityName))
                    || hasMoved && ability?.BeginsWithCharge == true) continue;
                var struck = GetAllTilesInAbilityRange(unit, position, entry);
                // For these charge, line charge and dive attacks the struck tiles are recorded
                // with null instead of a tile to strike from; other abilities record the main
                // tile.
                footholds?.Add(ability is { BeginsWithCharge: true } or ALineChargeAbility or DiveAttackAbilityBase ? null : position.MainTile, struck);
                tiles.AddRange(struck);
            }
            return tiles;
        });
    }

    private bool HasValidTargetsWithAnyAbility(IEntity unit, OrderedSet<UnitPosition> positions)
    {
        foreach (var entry in unit.GetComponent<ActiveAbilityComponent>().Abilities)
        {
            // The two cheap tests on the entry come first, since HasValidTargets may simulate once
            // per position.
            if (entry.CanCurrentlyBeUsed && !unit.IsAbilityBlocked(entry.AbilityName) && HasValidTargets(unit, positions, entry.AbilityName)) return true;
        }
        return false;
    }

    /// <summary>Whether the unit has a target from any of the positions. Without positions, the unit is treated as one without a tile.</summary>
    private bool HasValidTargets(IEntity unit, OrderedSet<UnitPosition> positions, ActiveAbilityType abilityType)
    {
        foreach (var position in positions)
        {
            if (HasValidTargets(unit, position, abilityType)) return true;
        }
        return positions.Count == 0 && HasValidTargets(unit, UnitPosition.NullPosition(), abilityType);
    }

    /// <summary>Collects the targets from one position per step, to spread the work over frames. The last value is the answer.</summary>
    private static IEnumerator<ValidTargets?> GetValidTargetsInSteps(OrderedSet<UnitPosition> positions, Func<UnitPosition, ValidTargets> getValidTargets)
    {
        // Three positions give four values: null, null, null and then the merged targets. A caller
        // must not read null as an empty answer. Without positions the first and sole value is an
        // empty answer.
        var all = new ValidTargets();
        foreach (var position in positions)
        {
            // Pauses before the work, so the search from this position runs when the caller asks
            // for the next value.
            yield return null;
            all.Merge(getValidTargets(position));
        }
        yield return all;
    }

    private static ValidTargets GetLast(IEnumerator<ValidTargets?> steps)
    {
        ValidTargets? last = null;
        while (steps.MoveNext()) last = steps.Current;
        return last ?? new();
    }

    /// <summary>
    /// A unit without the ability component is treated like one that lacks the ability, so callers
    /// have a single null case to handle.
    /// </summary>
    private static ActiveAbility? GetEntry(IEntity unit, ActiveAbilityType abilityType) =>
        unit.TryGetComponent(out ActiveAbilityComponent? abilities) ? abilities.GetOrNull(abilityType) : null;

    /// <summary>The unit's entry of the ability; null when the unit does not have it or cannot use it now.</summary>
    private static ActiveAbility? GetUsableEntry(IEntity unit, ActiveAbilityType abilityType) =>
        abilityType != ActiveAbilityType.None && GetEntry(unit, abilityType) is { CanCurrentlyBeUsed: true } entry ? entry : null;
}
