/*
 * Decides which units, machines or tiles an ability may target, and names the first rule that a
 * caster or target breaks. Init supplies the shared queries, match state and configuration and has
 * to run before the questions are asked. A search checks the caster, works out the range, filters
 * the candidates one by one and finally decides whether the caster joins its own targets. A
 * question about a single target goes through the same private checks, in the order of kind,
 * range, view and state, so both paths agree on what a valid target is. TargetingRule.None stands
 * for "nothing broken" throughout.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public partial class TargetingQuery : ITargetingQuery
{
    // The height that a tile next to the attacker or the target needs above it to block the view.
    private const int BlockingElevationDifference = 2;

    /// <summary>
    /// Stands in for a null list of caster tiles where a callee expects a list. It is shared by all
    /// instances, so nothing may add to it.
    /// </summary>
    private static readonly List<IEntity> _nowhere = [];

    private readonly Predicate<IEntity> _isDeadOrSteppableUnit;

    /// <summary>
    /// These stay null until Init runs; the null-forgiving initialisers merely quiet the compiler.
    /// </summary>
    private IAttackQuery _attackQuery = null!;
    private IBattleQuery _battleQuery = null!;
    private IMovementQuery _movementQuery = null!;
    private IMatchState _state = null!;
    private TargetingConfiguration _config = null!;

    /// <summary>The range of one use of an ability.</summary>
    /// <param name="Value">The range in tiles.</param>
    /// <param name="WholeBoard">Whether the range is unlimited.</param>
    public readonly record struct Range(int Value, bool OnlyAdjacent, bool WholeBoard);

    /// <summary>
    /// The lambda captures the instance and not the state, so it can be built before Init: _state
    /// is read at the time of each call.
    /// </summary>
    public TargetingQuery() => _isDeadOrSteppableUnit = entity => entity.IsUnit() && (entity.IsSteppable() || entity.IsDead(_state));

    public void Init(IAttackQuery attackQuery, IBattleQuery battleQuery, IMovementQuery movementQuery, IMatchState state, TargetingConfiguration config)
    {
        _attackQuery = attackQuery;
        _battleQuery = battleQuery;
        _movementQuery = movementQuery;
        _state = state;
        _config = config;
    }

    public ValidTargets GetValidTargets(IEntity caster, UnitPosition casterPosition, TargetingOptions options, bool onlySendFirst) =>
        GetValidTargets(caster, casterPosition.Tiles, options, skipAddCasterChecks: false, onlySendFirst);

    /// <summary>
    /// A null tile is passed on as a null list, which breaks the caster rules unless
    /// AllowNullCasterTile is set.
    /// </summary>
    public ValidTargets GetValidTargets(IEntity caster, IEntity? casterTile, TargetingOptions options, bool onlySendFirst) =>
        GetValidTargets(caster, ToList(casterTile), options, skipAddCasterChecks: false, onlySendFirst);

    public IBrokenTargetingRule GetInvalidCasterReason(IEntity caster, IEntity? casterTile, TargetingOptions options) =>
        GetInvalidCasterReason(caster, ToList(casterTile), options);

    /// <summary>
    /// Runs the same caster check as the target search, so a caster that is refused here gets an
    /// empty search result as well.
    /// </summary>
    public IBrokenTargetingRule GetInvalidCasterReason(IEntity caster, List<IEntity>? casterTiles, TargetingOptions options)
    {
        var broken = GetBrokenCasterRule(caster, casterTiles, options);
        return broken == TargetingRule.None ? NoBrokenTargetingRule.Instance : broken.GenericBrokenTargetingRule();
    }

    public IBrokenTargetingRule GetInvalidTargetReason(IEntity caster, List<IEntity>? casterTiles, IEntity targetUnitOrTile, TargetingOptions options)
    {
        // Can be computed before the caster is checked, because GetRange accepts missing tiles.
        var range = GetRange(caster, casterTiles, options);
        var casterReason = GetInvalidCasterReason(caster, casterTiles, options);
        if (casterReason.IsInvalid()) return casterReason;
        // Such abilities treat the tile under the caster as the caster, even when they target
        // tiles.
        bool needsRoom = Holds(options, TargetingRule.AddCasterIfAtLeastOneFreeTileInRange);
        // Decides whether the player means the caster itself, who is judged by the rules for
        // adding the caster and not by those for ordinary targets. For a self-cast ability that
        // targets units, pointing at the caster's own tile counts too. If it targets tiles and
        // needs no room, that tile is checked like another tile.
        if ((options.IsSelfCasting || needsRoom)
            && (caster.Equals(targetUnitOrTile)
                || (!options.IsTileTargeting || needsRoom) && targetUnitOrTile.IsTile() && caster.Equals(targetUnitOrTile.GetUnit(_state))))
        {
            return GetCasterNotAddedReason(caster, casterTiles is { Count: > 0 } ? casterTiles[0] : null, options, range);
        }
        return GetInvalidTargetReason(caster, casterTiles, targetUnitOrTile, options, ignoreRangeChecks: false, range);
    }

    public OrderedSet<IEntity> GetPossibleTargetTiles(IEntity caster, IEntity? casterTile, TargetingOptions options)
    {
        // Abilities for friends highlight the units that they can help, so no tiles are needed.
        if (Holds(options, TargetingRule.TargetIsFriendly) && !options.IsEnemyTargeting) return [];
        var casterTiles = ToList(casterTile);
        return GetPossibleTargetsForOptions(caster, casterTiles, options, GetRange(caster, casterTiles, options), onlyTiles: true);
    }

    /// <summary>
    /// A self-cast ability resolves to the caster whatever was pointed at, even null.
    /// </summary>
    public IEntity? GetActualTarget(TargetingOptions options, IEntity caster, IEntity? target) =>
        options.IsSelfCasting ? caster : GetActualTargetForTargeting(options, target);

    /// <summary>
    /// Translates what was pointed at into the kind of entity that the ability works on. The order
    /// matters when several kinds are set: tile wins over machine, machine over actor, and unit is
    /// the fallback. Null means that nothing of that kind is there, which the kind check turns into
    /// a broken rule.
    /// </summary>
    public IEntity? GetActualTargetForTargeting(TargetingOptions options, IEntity? target)
    {
        if (options.IsTileTargeting) return target.GetMainTile(_state);
        if (options.IsMachineTargeting) return target.GetMachine(_state);
        return options.IsActorTargeting ? target.GetUnitOrMachine(_state) : target.GetUnit(_state);
    }

    /// <summary>
    /// A cheap test before a full search. True is certain, but false only means that a target can't
    /// be ruled out: range, view and state aren't examined, and abilities without the summon rule
    /// get false at once.
    /// </summary>
    public bool IsGuaranteedToHaveNoValidTargetsOnBoard(IEntity caster, TargetingOptions targetingOptions)
    {
        if (!Holds(targetingOptions, TargetingRule.TargetIsSummon)) return false;
        bool isForFriends = Holds(targetingOptions, TargetingRule.TargetIsFriendly);
        // The list for friendly abilities holds units of both sides, so the loop has to test
        // friendship; the other list holds just enemies.
        foreach (var unit in isForFriends ? _battleQuery.GetAllAliveUnits() : _battleQuery.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()))
        {
            if (unit.HasTrait(UnitTrait.Summon) && (!isForFriends || UnitsAreFriendly(caster, unit))) return false;
        }
        return true;
    }

    /// <summary>
    /// The number alone doesn't reveal an unlimited range: a whole-board ability gives 1 here, or 0
    /// without caster tiles.
    /// </summary>
    public int GetRangeValue(IEntity caster, List<IEntity> casterTiles, TargetingOptions options) => GetRange(caster, casterTiles, options).Value;

    public Range GetRange(IEntity caster, List<IEntity>? casterTiles, TargetingOptions options)
    {
        // Without a position nothing can be measured, so the value is 0, but the whole-board flag
        // survives and still lets the range check pass.
        if (casterTiles is not { Count: > 0 }) return new(0, false, options.Range.UseWholeBoard);
        if (options.Range.UseWholeBoard) return new(1, false, true);

        bool onlyAdjacent = options.Range.OnlyAdjacent.IsTrue(caster);
        // The function beats the fixed override, which beats the caster's own range. An override
        // of 0, as in CasterOnly, is not null and therefore stays 0.
        int value = options.Range.OverrideRangeFunc is { } getRange ? getRange(caster) : options.Range.OverrideRange ?? GetOwnRange(caster);
        // Forced melee comes either from the effect, counted even while inactive, or from the
        // ability's own setting together with the attack query's verdict for these tiles.
        if (caster.HasEffect(_state, EffectType.ForcedInMelee, onlyActive: false)
            || options.ForceMeleeTarget.IsTrue(caster) && _attackQuery.ShouldApplyRangedInMelee(caster, casterTiles, ignoreTrait: true))
        {
            // Shortens the range but never extends it: 4 becomes 1, while 0 stays 0. Adjacency is
            // demanded as well, so the range check compares neighbours and not distances.
            return new(Math.Min(1, value), true, false);
        }
        return new(value, onlyAdjacent, false);
    }

    /// <param name="skipAddCasterChecks">Whether the rules are skipped that add the caster to its targets.</param>
    private ValidTargets GetValidTargets(IEntity caster, List<IEntity>? casterTiles, TargetingOptions options, bool skipAddCasterChecks, bool onlySendFirst)
    {
        // A caster that breaks a rule has no targets at all, so the search is skipped.
        if (GetBrokenCasterRule(caster, casterTiles, options) != TargetingRule.None) return new();
        var mainTile = casterTiles is { Count: > 0 } ? casterTiles[0] : null;
        var range = GetRange(caster, casterTiles, options);

        OrderedSet<IEntity> targets = [];
        foreach (var candidate in GetCandidates(caster, casterTiles, options, range, onlyTiles: false))
        {
            // The exact distance must be checked again, because another tile of the same unit may be nearer.
            if (GetInvalidTargetReason(caster, casterTiles, candidate, options, ignoreRangeChecks: !Holds(options, TargetingRule.TargetIsAtRange), range).IsInvalid()) continue;
            // The caster may turn up among the candidates, and must then meet the same demand for
            // room as when it is added below.
            if (Holds(options, TargetingRule.AddCasterIfAtLeastOneFreeTileInRange) && caster.Equals(candidate) && !HasFreeTilesInRange(1, mainTile, options, range)) continue;
            targets.Add(candidate);
            // Enough for callers that ask whether there is any target. The result is filed under
            // the main tile alone, not under the caster's whole position.
            if (onlySendFirst) return new(mainTile, targets);
        }
        // The order of the operands matters: the caster is added to the set whether or not one
        // target is enough, and onlySendFirst merely decides which result is returned.
        if (!skipAddCasterChecks && IsCasterAdded(caster, mainTile, options, range, targets) && targets.Add(caster) && onlySendFirst) return new(mainTile, targets);
        // Without a main tile the result still lists its targets, but has no entry by position.
        return new(new UnitPosition(casterTiles), targets);
    }

    /// <summary>
    /// One fulfilled condition is enough. The conditions that count targets see the set before the
    /// caster joins it, so a self-cast ability with no other target leaves the caster out.
    /// </summary>
    private bool IsCasterAdded(IEntity caster, IEntity? mainTile, in TargetingOptions options, Range range, OrderedSet<IEntity> targets) =>
        Holds(options, TargetingRule.AddCaster)
        || (options.IsSelfCasting || Holds(options, TargetingRule.AddCasterIfAtLeastOneTarget)) && targets.Count > 0
        || Holds(options, TargetingRule.AddCasterIfAtLeastOneFreeTileInRange)
            && (targets.Count > 0 || HasFreeTilesInRange(1, mainTile, options, range))
        || Holds(options, TargetingRule.AddCasterIfMatchesDynamicRule)
            && options.GetDynamicInvalidCasterReason!(caster, ToList(mainTile) ?? _nowhere) == TargetingRule.None;

    /// <summary>
    /// Returns the first broken rule, so the order of the checks decides which reason is reported.
    /// None means that the caster may act.
    /// </summary>
    private TargetingRule GetBrokenCasterRule(IEntity caster, List<IEntity>? casterTiles, in TargetingOptions options)
    {
        // Applies just during the caster's own turn. It is broken by a past move and also by
        // asking about tiles where the caster doesn't stand, since getting there would be a move.
        if (Holds(options, TargetingRule.CasterHasNotMoved) && _battleQuery.IsTurnOfUnit(caster)
            && (caster.DidMove() || !caster.IsAt(new(casterTiles), _state))) return TargetingRule.CasterHasNotMoved;
        if (Holds(options, TargetingRule.CasterCanMove) && !caster.CanMove()) return TargetingRule.CasterCanMove;
        // The count includes the running turn: at 1 the caster is still in its first turn, at 2 it
        // has finished one.
        if (Holds(options, TargetingRule.CasterHasCompletedOneTurn) && caster.GetStat(StatType.TurnsStarted, StatPart.Current) < 2)
            return TargetingRule.CasterHasCompletedOneTurn;
        // Only null breaks this rule; an empty list passes.
        if (casterTiles == null && !Holds(options, TargetingRule.AllowNullCasterTile)) return TargetingRule.AllowNullCasterTile;
        // The function returns the rule to report, which may differ from this one. Options with
        // this flag must supply the function, or the call throws.
        if (Holds(options, TargetingRule.CasterMatchesDynamicRule)
            && options.GetDynamicInvalidCasterReason!(caster, casterTiles ?? _nowhere) is var own and not TargetingRule.None) return own;
        if (GetBrokenSizeRule(caster, options, TargetingRule.CasterHas1Tiles, TargetingRule.CasterHas3Tiles, TargetingRule.CasterHas7Tiles) is var size
            and not TargetingRule.None) return size;
        if (Holds(options, TargetingRule.CasterHas2TurnsLeft) && !_battleQuery.HasMinimumRemainingTurns(caster, 2)) return TargetingRule.CasterHas2TurnsLeft;
        if (Holds(options, TargetingRule.CasterIsMachine) && !caster.IsMachine()) return TargetingRule.CasterIsMachine;
        return TargetingRule.None;
    }

    /// <param name="ignoreRangeChecks">Whether the target is known to be in range.</param>
    private IBrokenTargetingRule GetInvalidTargetReason(
        IEntity caster, List<IEntity>? casterTiles, IEntity targetUnitOrTile, in TargetingOptions options, bool ignoreRangeChecks, Range range)
    {
        // Unit and target can differ: for an ability that targets tiles, the target is the tile
        // and the unit is whoever stands on it. Later checks choose between the two.
        var unit = targetUnitOrTile.GetUnit(_state);
        var target = GetActualTargetForTargeting(options, targetUnitOrTile);
        var broken = GetBrokenRuleOfKind(caster, target, unit, options);
        // Without a target, a rule of its kind is always broken.
        if (target == null) return broken.GenericBrokenTargetingRule();
        // Distance is measured only for a target of the right kind, so a wrong kind is reported
        // ahead of a target that is too far away.
        if (broken == TargetingRule.None && !ignoreRangeChecks) broken = GetBrokenRangeRule(casterTiles ?? _nowhere, target, options, range);
        if (broken != TargetingRule.None) return broken.GenericBrokenTargetingRule();

        var blocking = GetTilesObscuringTerrain(caster, casterTiles, target, options);
        // This reason carries the blocking tiles, which a plain rule could not.
        if (blocking.Count > 0) return new ObscuredTerrainBrokenTargetingRule(blocking);

        broken = GetBrokenRuleOfState(caster, casterTiles, targetUnitOrTile, target, unit, options);
        return broken == TargetingRule.None ? NoBrokenTargetingRule.Instance : broken.GenericBrokenTargetingRule();
    }

    /// <summary>Checks the type and the side of the target.</summary>
    private TargetingRule GetBrokenRuleOfKind(IEntity caster, IEntity? target, IEntity? unit, in TargetingOptions options)
    {
        if (options.IsTileTargeting)
        {
            if (target == null || !target.IsWalkable() && !Holds(options, TargetingRule.AllowUnwalkableTargetTile)) return TargetingRule.ValidRequest;
        }
        else if (target == null)
        {
            // Names the kind that was wanted, in the same precedence in which the target was
            // resolved.
            return options.IsMachineTargeting ? TargetingRule.TargetIsMachine
                : options.IsActorTargeting ? TargetingRule.TargetIsActor : TargetingRule.TargetIsUnit;
        }
        // Compares the unit, so the tile under the caster also satisfies the rule when tiles are
        // targeted.
        if (Holds(options, TargetingRule.TargetIsCaster) && !caster.Equals(unit)) return TargetingRule.TargetIsCaster;
        if (Holds(options, TargetingRule.TargetIsFriendly) && !UnitCanPerformFriendlyAbilityOn(caster, target)) return TargetingRule.TargetIsFriendly;
        if (options.IsEnemyTargeting)
        {
            if (!UnitsCanAttackEachOther(caster, target)) return TargetingRule.TargetIsEnemy;
            // A caster with a non-empty list of forced targets may attack nobody else; a null or
            // empty list restricts nothing.
            if (!Holds(options, TargetingRule.AllowIgnoreForcedAttackTarget) && caster.GetOnlyTargets() is { Count: > 0 } forced && !forced.Contains(target.Id))
                return TargetingRule.TargetIsAllowedForCaster;
        }
        if (Holds(options, TargetingRule.TargetIsDisplaceable) && !target.IsDisplaceable()) return TargetingRule.TargetIsDisplaceable;
        // An empty tile has no unit to test further. A demanded size still fails here, because a
        // missing unit counts as 0 tiles.
        if (unit == null) return GetBrokenSizeRule(unit, options, TargetingRule.TargetHas1Tiles, TargetingRule.TargetHas3Tiles, TargetingRule.TargetHas7Tiles);
        if (!Holds(options, TargetingRule.AllowUntargetableTarget) && !unit.IsTargetable()) return TargetingRule.TargetIsTargetable;
        // Abilities that target units refuse steppable ones unless they are allowed explicitly;
        // for other kinds the refusal has to be requested.
        if (unit.IsSteppable()
            && (Holds(options, TargetingRule.TargetIsNotSteppable) || options.IsUnitTargeting && !Holds(options, TargetingRule.AllowSteppableUnit)))
            return TargetingRule.TargetIsNotSteppable;
        return GetBrokenSizeRule(unit, options, TargetingRule.TargetHas1Tiles, TargetingRule.TargetHas3Tiles, TargetingRule.TargetHas7Tiles);
    }

    private TargetingRule GetBrokenRangeRule(List<IEntity> casterTiles, IEntity target, in TargetingOptions options, Range range)
    {
        // Adjacency settles the matter by itself, so no distance is calculated.
        if (range.OnlyAdjacent) return _battleQuery.AreEntitiesAdjacent(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetIsInRange;
        if (options.Range.UseWholeBoard) return TargetingRule.None;
        int distance = _movementQuery.GetDistance(casterTiles, target);
        // Here the distance must match exactly. With a range of 3, a target 2 tiles away breaks
        // this rule but would pass the ordinary check below.
        if (Holds(options, TargetingRule.TargetIsAtRange)) return distance == range.Value ? TargetingRule.None : TargetingRule.TargetIsAtRange;
        return distance <= range.Value ? TargetingRule.None : TargetingRule.TargetIsInRange;
    }

    /// <summary>Checks the state and the surroundings of the target.</summary>
    private TargetingRule GetBrokenRuleOfState(
        IEntity caster, List<IEntity>? casterTiles, IEntity targetUnitOrTile, IEntity target, IEntity? unit, in TargetingOptions options)
    {
        if (Holds(options, TargetingRule.TargetIsSummon) && !target.HasTrait(UnitTrait.Summon)) return TargetingRule.TargetIsSummon;
        if (Holds(options, TargetingRule.TargetIsHero) && !target.HasTrait(UnitTrait.Hero)) return TargetingRule.TargetIsHero;
        if (Holds(options, TargetingRule.TargetIsNotAnObject) && target.HasTrait(UnitTrait.Object)) return TargetingRule.TargetIsNotAnObject;
        if (Holds(options, TargetingRule.TargetIsHealable) && !_attackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true))
            return TargetingRule.TargetIsHealable;
        if (Holds(options, TargetingRule.TargetIsRepairable)
            && !_attackQuery.EntityCanBeRepaired(target, HealScope.Unit, hasStatsMissing: true, removeEffects: false)) return TargetingRule.TargetIsRepairable;
        if (Holds(options, TargetingRule.TargetHasFreeAdjacentTile) && _battleQuery.GetFreeAdjacentTiles(target).Count == 0)
            return TargetingRule.TargetHasFreeAdjacentTile;
        if (Holds(options, TargetingRule.CasterHasFreeAdjacentTile) && _battleQuery.GetFreeAdjacentTiles(caster).Count == 0)
            return TargetingRule.CasterHasFreeAdjacentTile;
        if (Holds(options, TargetingRule.TargetTileIsFree) && !IsFree(target)) return TargetingRule.TargetTileIsFree;
        // An occupied tile passes if its unit can be attacked. A temporary tile fails in either
        // case, even with an enemy on it.
        if (Holds(options, TargetingRule.TargetTileIsFreeOrEnemy)
            && (!IsFree(target) && !UnitsCanAttackEachOther(caster, unit) || targetUnitOrTile.GetMainTile(_state)?.IsTemporary() == true))
            return TargetingRule.TargetTileIsFreeOrEnemy;
        // A steppable unit doesn't count as an enemy here, even if it could be attacked.
        if (Holds(options, TargetingRule.TargetTileHasEnemyUnit) && (unit == null || unit.IsSteppable() || !UnitsCanAttackEachOther(caster, unit)))
            return TargetingRule.TargetTileHasEnemyUnit;

        const TargetingRule rulesOfTiles = TargetingRule.TargetIsNotAdjacent | TargetingRule.TargetIsNotAdjacentToEnemy | TargetingRule.TargetMatchesDynamicRule;
        // The tiles of the target are looked up only if one of these three rules needs them.
        if ((options.Rules & rulesOfTiles) == 0) return TargetingRule.None;
        var targetTiles = targetUnitOrTile.GetTiles(_state);
        if (Holds(options, TargetingRule.TargetIsNotAdjacent) && _battleQuery.AreEntitiesAdjacent(casterTiles ?? _nowhere, targetTiles))
            return TargetingRule.TargetIsNotAdjacent;
        if (Holds(options, TargetingRule.TargetIsNotAdjacentToEnemy) && _battleQuery.GetAdjacentEnemies(new UnitPosition(targetTiles), caster).Count > 0)
            return TargetingRule.TargetIsNotAdjacentToEnemy;
        // The function runs last, so it can rely on the target having passed the earlier checks.
        // Its answer is returned unchanged, and None means valid.
        return Holds(options, TargetingRule.TargetMatchesDynamicRule)
            ? options.GetDynamicInvalidTargetReason!(caster, casterTiles ?? _nowhere, target, targetTiles) : TargetingRule.None;
    }

    /// <summary>The reason why the caster cannot be its own target.</summary>
    private IBrokenTargetingRule GetCasterNotAddedReason(IEntity caster, IEntity? casterTile, in TargetingOptions options, Range range)
    {
        var broken = TargetingRule.None;
        // An unconditional permission outranks the other conditions, so it is tested first.
        if (Holds(options, TargetingRule.AddCaster)) return NoBrokenTargetingRule.Instance;
        if (Holds(options, TargetingRule.AddCasterIfMatchesDynamicRule))
        {
            broken = options.GetDynamicInvalidCasterReason!(caster, ToList(casterTile) ?? _nowhere);
        }
        else if (Holds(options, TargetingRule.AddCasterIfAtLeastOneFreeTileInRange))
        {
            if (!HasFreeTilesInRange(1, casterTile, options, range)) broken = TargetingRule.AddCasterIfAtLeastOneFreeTileInRange;
        }
        else if (Holds(options, TargetingRule.AddCasterIfAtLeastOneTarget) || options.IsSelfCasting)
        {
            // Looks for a single valid target with the adding of the caster switched off, so that
            // just the candidates found by the search count.
            var others = GetValidTargets(caster, ToList(casterTile), options, skipAddCasterChecks: true, onlySendFirst: true);
            if (others.AllTargets.Count == 0) broken = TargetingRule.AddCasterIfAtLeastOneTarget;
        }
        else if (options.CanTargetCaster)
        {
            return GetInvalidTargetReason(caster, ToList(casterTile), caster, options, ignoreRangeChecks: false, range);
        }
        return broken == TargetingRule.None ? NoBrokenTargetingRule.Instance : broken.GenericBrokenTargetingRule();
    }

    /// <summary>
    /// Checks a demanded size of 1, 3 or 7 tiles, for casters and targets alike; the caller passes
    /// the matching flags. An entity without a UnitComponent counts as 0 tiles and fails any
    /// demanded size.
    /// </summary>
    private static TargetingRule GetBrokenSizeRule(IEntity? unit, in TargetingOptions options, TargetingRule one, TargetingRule three, TargetingRule seven)
    {
        if ((options.Rules & (one | three | seven)) == 0) return TargetingRule.None;
        int tiles = unit != null && unit.TryGetComponent(out UnitComponent? component) ? component.Feet.Count : 0;
        if (Holds(options, one) && tiles != 1) return one;
        if (Holds(options, three) && tiles != 3) return three;
        return Holds(options, seven) && tiles != 7 ? seven : TargetingRule.None;
    }

    /// <summary>
    /// Unarmed casters use their range stat and melee fighters reach 1 tile. Ranged ones take their
    /// longest weapon plus the extra range: weapons of 4 and 6 with 1 extra give 7.
    /// </summary>
    private static int GetOwnRange(IEntity caster)
    {
        if (!caster.HasAnyWeapon()) return caster.GetStat(StatType.Range, StatPart.Current);
        return caster.HasRangedWeapon() ? (FindLongestRangedWeapon(caster)?.Range ?? 1) + caster.GetExtraRange() : 1;
    }

    /// <summary>The ranged weapon with the longest range, and the first one among equals.</summary>
    private static WeaponProfile? FindLongestRangedWeapon(IEntity unit)
    {
        WeaponProfile? longest = null;
        // Must precede the loop, which reads a component that is expected on units.
        if (!unit.IsUnit()) return null;
        foreach (var weapon in unit.GetComponent<WeaponsComponent>().Weapons)
        {
            if (weapon.IsRanged && (longest == null || weapon.Range > longest.Range)) longest = weapon;
        }
        return longest;
    }

    private bool UnitsAreFriendly(IEntity unit1, IEntity unit2) => _battleQuery.AreFriends(unit1, unit2, UnitTeamSelectionType.ByCurrentTeam);

    /// <summary>
    /// A machine needs only a friendly target. A unit also needs the target to be a unit, without
    /// an enemy shield and without an active FriendlyFire effect.
    /// </summary>
    private bool UnitCanPerformFriendlyAbilityOn(IEntity caster, IEntity target)
    {
        if (caster.IsMachine()) return UnitsAreFriendly(caster, target);
        return caster.IsUnit() && target.IsUnit() && UnitsAreFriendly(caster, target) && !target.HasEnemyShield()
            && !target.HasEffect(_state, EffectType.FriendlyFire, onlyActive: true);
    }

    /// <summary>Whether the units can attack each other. A shield from the other side reverses this for the unit behind it.</summary>
    private bool UnitsCanAttackEachOther(IEntity unit1, IEntity? unit2)
    {
        if (!unit1.IsActor() || !unit2.IsActor()) return false;
        // Comes before the comparison of sides, which could otherwise forbid the attack.
        if (_battleQuery.AreUnitsFriendlyPossessedUnits(unit1, unit2)) return true;
        bool areFriends = UnitsAreFriendly(unit1, unit2), hasEnemyShield = unit2.HasEnemyShield();
        // Normally an enemy without an enemy shield or a friend with one can be attacked, hence
        // the equality: both false or both true. Under FriendlyFire only friends without such a
        // shield remain.
        return unit1.HasEffect(_state, EffectType.FriendlyFire, onlyActive: true) ? areFriends && !hasEnemyShield : areFriends == hasEnemyShield;
    }

    /// <summary>
    /// Steppable units don't occupy a tile, but a temporary tile is not accepted as free.
    /// </summary>
    private bool IsFree(IEntity tile) => tile.IsFreeTile(_state, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false);

    private static bool Holds(in TargetingOptions options, TargetingRule rule) => (options.Rules & rule) != 0;

    /// <summary>
    /// Keeps null as null and not as an empty list, because the caster rules treat the two
    /// differently.
    /// </summary>
    private static List<IEntity>? ToList(IEntity? tile) => tile == null ? null : [tile];
}
