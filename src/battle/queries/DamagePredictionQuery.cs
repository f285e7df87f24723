/*
 * Works out what a unit can attack from the tiles it can move to, and which damage to expect, by
 * combining the movement, attack and damage prediction services with the match state. The main
 * path is GetAllPredictions: it collects tiles, asks once for the valid targets of all of them,
 * and then predicts in passes, first from the selected tile, then from the attacker's own tile,
 * then from the rest. The passes share and shrink the same tiles, targets and predictions, so
 * their order decides which tile a target's prediction comes from. The object stores no results
 * between calls, and the remaining methods mostly build a request or forward one.
 */
using KalnCore;

namespace KalnBattle;

/// <inheritdoc/>
public class DamagePredictionQuery(IMovementQuery movement, IAttackQuery attack, IDamagePrediction damagePrediction, IMatchState state) : IDamagePredictionQuery
{
    private readonly IMovementQuery _movement = movement;
    private readonly IAttackQuery _attack = attack;
    private readonly IDamagePrediction _damagePrediction = damagePrediction;
    private readonly IMatchState _state = state;

    /// <summary>
    /// Also counts attacks without moving, because GetTilesOf includes the tile the unit stands on.
    /// </summary>
    public bool CanAttackAnyUnitFromAnyTileWithAnyAbility(IEntity unit) => CanAttackAnyUnitFromTilesWithAnyAbility(unit, GetTilesOf(unit));

    public bool CanAttackAnyUnitFromTilesWithAnyAbility(IEntity unit, OrderedSet<IEntity> tiles) =>
        _attack.CanAttackAnyUnitFromAnyTileWithAnyAbility(unit, tiles);

    public bool MachineCanAttackAnyUnitWithAnyAbility(IEntity unit) => _attack.MachineCanAttackAnyUnitWithAnyAbility(unit);

    /// <summary>
    /// The result is keyed by the attacker's tile, unlike GetAllPredictions, which is keyed by
    /// target. Tiles from which the attack is not valid are left out, so the dictionary is empty
    /// when there is no valid tile.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictionsToAttack(IEntity attacker, IEntity target)
    {
        OrderedDictionary<IEntity, DamagePredictionResult> predictions = [];
        foreach (var tile in GetTilesOf(attacker))
        {
            if (GetInvalidTargetReasonForNormalAttack(attacker, tile, target).IsValid()) predictions.Add(tile, PredictFrom(tile, attacker, target));
        }
        return predictions;
    }

    /// <summary>
    /// Spreads the search over many MoveNext calls. Null means "not finished yet", and only the
    /// last value is the answer. If the inner search takes three steps, this yields null once after
    /// the movement lookup, null three times, and then the result: five values. As an iterator it
    /// does nothing, not even the movement lookup, before the first MoveNext.
    /// </summary>
    public IEnumerator<ValidTargets?> GetAllValidTargetsFromAllPossibleMovementTilesInSteps(
        IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag)
    {
        var positions = _movement.GetMovablePositionsFor(attacker, ignoreMovementFlag);
        // Adds the current position, so that targets in reach without moving are found as well.
        positions.Add(attacker.GetUnitPosition(_state));
        // Pauses between the movement lookup and the target search, so that they do not fall into
        // the same step.
        yield return null;
        var search = _attack.GetValidTargetsInSteps(attacker, positions, activeAbilityType);
        ValidTargets? found = null;
        while (search.MoveNext())
        {
            // Overwritten at each step, also with null, so the inner search must deliver its
            // result as its last value.
            found = search.Current;
            yield return null;
        }
        // Still null if the inner search gave no steps or ended on null; the caller has to expect
        // that.
        yield return found;
    }

    /// <summary>
    /// Runs the stepwise search to its end in one go, so both ways give the same answer.
    /// </summary>
    public ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity attacker, ActiveAbilityType activeAbilityType, bool ignoreMovementFlag)
    {
        // Keeps only the latest value, because the earlier ones are the nulls that mark pauses.
        ValidTargets? last = null;
        var steps = GetAllValidTargetsFromAllPossibleMovementTilesInSteps(attacker, activeAbilityType, ignoreMovementFlag);
        while (steps.MoveNext()) last = steps.Current;
        // Turns a missing result into an empty one, so callers never get null.
        return last ?? new();
    }

    /// <summary>
    /// Gives one prediction per target, keyed by the target. A target in reach of the selected tile
    /// is predicted from there; others are predicted from the attacker's own tile if possible, and
    /// otherwise from the tile with the best damage.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType activeAbilityType)
    {
        OrderedDictionary<IEntity, DamagePredictionResult> predictions = [];
        var tiles = GetTilesOf(attacker, selectedAttackerTile);
        var targets = GetValidTargets(attacker, tiles, activeAbilityType);
        // Must run before the next call: it takes the targets it has handled out of targets and
        // the selected tile out of tiles, and the next call works on what is left.
        GetPredictionForTargetsReachableFromSelectionTile(predictions, attacker, selectedAttackerTile, tiles, targets);
        GetPredictionForTargetsUnreachableFromSelectionTile(predictions, attacker, tiles, targets);
        return predictions;
    }

    /// <summary>
    /// The null stands for "no selected tile" and leads to the overload below, which then skips the
    /// selection pass.
    /// </summary>
    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType activeAbilityType) =>
        GetAllPredictions(attacker, target, suggestedAttackerTile, null, activeAbilityType);

    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity? selectedAttackerTile, ActiveAbilityType activeAbilityType)
    {
        var tiles = GetTilesOf(attacker, suggestedAttackerTile);
        var targets = GetValidTargets(attacker, tiles, activeAbilityType);
        // The given target comes first and is predicted from the suggested tile without being
        // looked up in the valid targets, so it has an entry even if it is not among them.
        OrderedDictionary<IEntity, DamagePredictionResult> predictions = new() { { target, PredictFrom(suggestedAttackerTile, attacker, target) } };
        // Takes the target out before the passes run, so that they do not replace its prediction
        // from the suggested tile with one from another tile.
        targets.Remove(target);
        if (selectedAttackerTile != null)
            GetPredictionForTargetsReachableFromSelectionTile(predictions, attacker, selectedAttackerTile, tiles, targets);
        GetPredictionForTargetsUnreachableFromSelectionTile(predictions, attacker, tiles, targets);
        return predictions;
    }

    /// <summary>
    /// Normal attacks asked for through this class always take armor into account.
    /// </summary>
    public DamagePredictionResult GetNormalAttackPrediction(IEntity attacker, IEntity target, UnitPosition attackerPosition) =>
        _damagePrediction.PredictNormalAttack(attacker, attackerPosition, target, bypassArmor: false);

    /// <summary>Predicts a single hit.</summary>
    /// <param name="hits">This parameter is not used.</param>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, int initialDamage, int hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null)
    {
        var request = Request(caster, casterPosition, target, abilityOrEffect, bypassArmor, damageProfile, defenderInitialHealth, previousHitsDamage);
        // The damage is a fixed number here, so it travels inside the request. The overloads with
        // functions leave this property unset and hand the functions to PredictAttack instead.
        request.Damage = initialDamage;
        return _damagePrediction.PredictAttack(request);
    }

    /// <summary>
    /// The request names the given ability both as the current and as the triggering one; use the
    /// overload with AbilityEntities when these differ.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, Func<int> damage, Func<int> hits, bool bypassArmor,
        DamageProfile? damageProfile, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsDamage = null,
        Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        _damagePrediction.PredictAttack(
            Request(caster, casterPosition, target, abilityOrEffect, bypassArmor, damageProfile, defenderInitialHealth, previousHitsDamage),
            damage, hits, prePredictionAction, postPredictionAction);

    public DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> damage, Func<int> hits, bool bypassArmor, DamageProfile? damageProfile, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsDamage = null, Action? prePredictionAction = null, Action? postPredictionAction = null, int? max = null)
    {
        var request = Request(
            entities.Caster, entities.CasterPosition, entities.Target, entities.CurrentAbilityOrEffect, bypassArmor, damageProfile, defenderInitialHealth,
            previousHitsDamage);
        // Request has just set the triggering ability to the current one, so this has to come
        // after it to put the real trigger in place.
        request.TriggeringAbilityOrEffect = entities.TriggerAbilityOrEffect;
        // Without a hit index, the prediction is made for index 0.
        request.HitIndex = entities.HitIndex ?? 0;
        // Null is passed on as it is when the caller gives no maximum.
        request.Max = max;
        return _damagePrediction.PredictAttack(request, damage, hits, prePredictionAction, postPredictionAction);
    }

    public HealPredictionResult PredictHeal(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope healScope) =>
        _damagePrediction.PredictHeal(caster, casterTile, target, amount, healScope);
    public StealPredictionResult PredictStealStat(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null) =>
        _damagePrediction.PredictStealStat(target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);
    /// <summary>
    /// Swaps the arguments: the position comes second here but third in IDamagePrediction.
    /// </summary>
    public RepairPredictionResult PredictRepair(IEntity caster, UnitPosition casterPosition, IEntity target, int amount, HealScope healScope) =>
        _damagePrediction.PredictRepair(caster, target, casterPosition, amount, healScope);
    public int GetAttackHits(IEntity attacker, IEntity defender, AbilityExecutionContext abilityExecutionContext, int weaponHits) =>
        _damagePrediction.GetAttackHits(attacker, defender, abilityExecutionContext, weaponHits);
    public int GetDefaultAttackHits(IEntity attacker, int weaponHits, bool isMelee) => _damagePrediction.GetDefaultAttackHits(attacker, weaponHits, isMelee);
    public int GetGroupUnitRemainingMemberCount(int initialHealth, int memberCount, int currentHealth) =>
        _damagePrediction.GetGroupUnitRemainingMemberCount(initialHealth, memberCount, currentHealth);
    public int GetGroupUnitMaxHealthWithRemainingMembers(int initialHealth, int memberCount, int aliveMembers) =>
        _damagePrediction.GetGroupUnitMaxHealthWithRemainingMembers(initialHealth, memberCount, aliveMembers);

    /// <summary>All tiles that the unit can move to, the additional tile, and the unit's own tile.</summary>
    private OrderedSet<IEntity> GetTilesOf(IEntity unit, IEntity? additionalTile = null)
    {
        // The order matters as well as the contents. When two tiles give equally good predictions,
        // the one visited first is kept, and the movable tiles come before the two added here.
        var tiles = _movement.GetMovableTilesFor(unit);
        tiles.Add(additionalTile);
        tiles.Add(unit.GetMainTile(_state));
        return tiles;
    }

    /// <summary>
    /// Asks for all tiles in one search. The passes then split the answer again by tile with
    /// GetTargetsByPosition.
    /// </summary>
    private ValidTargets GetValidTargets(IEntity attacker, OrderedSet<IEntity> tiles, ActiveAbilityType activeAbilityType) =>
        _attack.GetValidTargets(attacker, attacker.GetUnitPositionsAtTiles(tiles, _state), activeAbilityType);

    /// <summary>
    /// All the passes and GetAllPredictionsToAttack predict through here, which keeps their results
    /// comparable: the same normal attack, with armor, differing only in the tile.
    /// </summary>
    private DamagePredictionResult PredictFrom(IEntity? attackerTile, IEntity attacker, IEntity target) =>
        _damagePrediction.PredictNormalAttack(attacker, new UnitPosition(attackerTile), target, bypassArmor: false);

    /// <summary>Checks the target with the first type of normal attack that the attacker has.</summary>
    private IBrokenTargetingRule GetInvalidTargetReasonForNormalAttack(IEntity attacker, IEntity attackerTile, IEntity target)
    {
        // By this loop the target has to pass for each listed type, not just for one. If the first
        // type is valid and the second is not, the second one's reason is returned. With an empty
        // list the answer would be valid.
        foreach (var type in StaticBattleRules.ActiveAbility.NormalAttackTypes)
        {
            var reason = _attack.GetInvalidTargetReason(attacker, attackerTile, target, type);
            if (reason.Type != TargetingRule.ValidRequest) return reason;
        }
        // Reached when no type broke a rule; the caller recognizes this result through IsValid.
        return TargetingRule.ValidRequest.GenericBrokenTargetingRule();
    }

    /// <summary>Predicts the attacks from the tile that the player has selected. These targets are not compared with attacks from other tiles.</summary>
    private void GetPredictionForTargetsReachableFromSelectionTile(
        OrderedDictionary<IEntity, DamagePredictionResult> predictions, IEntity attacker, IEntity? selectedTile, OrderedSet<IEntity> tiles,
        ValidTargets targets)
    {
        // Collects the handled targets, so that targets is not changed while its entries for this
        // position are being enumerated.
        List<IEntity> predicted = [];
        foreach (var target in targets.GetTargetsByPosition(new UnitPosition(selectedTile)))
        {
            // Skips targets that are no longer in AllTargets, such as the one GetAllPredictions
            // has already predicted and removed. Unlike the later passes, which accept only units,
            // this one accepts anything that is not a tile.
            if (target.IsTile() || !targets.AllTargets.Contains(target)) continue;
            predictions[target] = PredictFrom(selectedTile, attacker, target);
            predicted.Add(target);
        }
        foreach (var target in predicted) targets.Remove(target);
        // Changes the caller's set, so that the tile loop of the following pass does not visit
        // this tile again.
        if (selectedTile != null) tiles.Remove(selectedTile);
    }

    private void GetPredictionForTargetsUnreachableFromSelectionTile(
        OrderedDictionary<IEntity, DamagePredictionResult> predictions, IEntity attacker, OrderedSet<IEntity> tiles, ValidTargets targets)
    {
        // Nothing is left to predict, so going through all the tiles would be wasted work.
        if (targets.AllTargets.Count == 0) return;
        // Comes before the loop so that attacks without moving take precedence. Suppose a target
        // would take 3 to 5 from the current tile and 6 to 8 from another: it gets 3 to 5, because
        // it is taken out of targets before the other tile is compared.
        GetPredictionForTargetsReachableFromAttackerTile(predictions, attacker, targets);
        foreach (var tile in tiles)
        {
            foreach (var target in targets.GetTargetsByPosition(new UnitPosition(tile)))
            {
                if (!target.IsUnit()) continue;
                var prediction = PredictFrom(tile, attacker, target);
                // The first prediction for a target is always kept, and a later one replaces it
                // only if it is better at one end and no worse at the other. With 3 to 6 kept, 4
                // to 6 or 3 to 7 replaces it; 4 to 5 does not, since its maximum is lower, and
                // neither does another 3 to 6.
                if (!predictions.TryGetValue(target, out var kept) || BetterDamagePrediction(kept, prediction)) predictions[target] = prediction;
            }
        }
    }

    private void GetPredictionForTargetsReachableFromAttackerTile(
        OrderedDictionary<IEntity, DamagePredictionResult> predictions, IEntity attacker, ValidTargets targets)
    {
        var tile = attacker.GetMainTile(_state);
        List<IEntity> predicted = [];
        foreach (var target in targets.GetTargetsByPosition(new UnitPosition(tile)))
        {
            if (!target.IsUnit()) continue;
            // Written without a comparison, so it would overwrite an existing entry for the same
            // target; this relies on earlier passes having removed their targets.
            predictions[target] = PredictFrom(tile, attacker, target);
            predicted.Add(target);
        }
        // Done after the loop for the same reason as in the selection pass: the targets must not
        // change while they are enumerated.
        foreach (var target in predicted) targets.Remove(target);
    }

    /// <summary>Whether the candidate's damage is higher at one end of its range, and not lower at the other.</summary>
    private static bool BetterDamagePrediction(in DamagePredictionResult kept, in DamagePredictionResult candidate) =>
        candidate.TotalDamage.Min > kept.TotalDamage.Min && candidate.TotalDamage.Max >= kept.TotalDamage.Max
        || candidate.TotalDamage.Min == kept.TotalDamage.Min && candidate.TotalDamage.Max > kept.TotalDamage.Max;

    /// <summary>
    /// Holds what the three GetAttackPrediction overloads have in common, including the damage
    /// spread, which is always on. Damage, HitIndex and Max are not set here; an overload that
    /// needs them sets them on the returned request before passing it on.
    /// </summary>
    private static AttackPredictionRequest Request(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityOrEffect? abilityOrEffect, bool bypassArmor, DamageProfile? damageProfile,
        int? defenderInitialHealth, DamagePredictionDamage? previousHitsDamage) => new()
        {
            TriggeringAbilityOrEffect = abilityOrEffect,
            CurrentAbilityOrEffect = abilityOrEffect,
            Attacker = caster,
            AttackerPosition = casterPosition,
            Defender = target,
            DamageProfile = damageProfile,
            BypassArmor = bypassArmor,
            UseDamageSpread = true,
            DefenderInitialHealth = defenderInitialHealth,
            PreviousHitsPrediction = previousHitsDamage,
        };
}
