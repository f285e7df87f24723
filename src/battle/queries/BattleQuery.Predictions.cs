/*
 * Predicts the outcome of attacks, healing, repairs and stolen stats without working out the
 * numbers here: the calls end in _damagePrediction. Attack overloads that take a caster tile first
 * turn it into a UnitPosition with PositionOf and then call the overload for positions. Some
 * overloads take a fixed amount, others take callbacks for damage and hits. Predictions of several
 * hits are chained from single ones, where each receives the damage of those before it. PositionOf
 * fills a cache of positions that the overloads for tiles share.
 */
namespace KalnBattle;

// Predictions of attacks, healing and repairs
public partial class BattleQuery
{
    /// <summary>
    /// The key is the tile alone, without the unit, because the cached position is built from
    /// nothing else. PositionOf must therefore keep units with more than one foot out of it, as
    /// their positions also depend on the unit.
    /// </summary>
    private readonly Dictionary<IEntity, UnitPosition> _tilePositions = [];

    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity? selectedAttackerTile, ActiveAbilityType abilityType) =>
        _damagePrediction.GetAllPredictions(attacker, selectedAttackerTile, abilityType);

    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, ActiveAbilityType abilityType) =>
        _damagePrediction.GetAllPredictions(attacker, target, suggestedAttackerTile, abilityType);

    public OrderedDictionary<IEntity, DamagePredictionResult> GetAllPredictions(
        IEntity attacker, IEntity target, IEntity suggestedAttackerTile, IEntity selectedAttackerTile, ActiveAbilityType abilityType) =>
        _damagePrediction.GetAllPredictions(attacker, target, suggestedAttackerTile, selectedAttackerTile, abilityType);

    /// <summary>
    /// The tile may be null; PositionOf then returns a position without a tile.
    /// </summary>
    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, IEntity? casterTile) =>
        GetNormalAttackPrediction(caster, target, PositionOf(caster, casterTile));

    public DamagePredictionResult GetNormalAttackPrediction(IEntity caster, IEntity target, UnitPosition casterPosition) =>
        _damagePrediction.GetNormalAttackPrediction(caster, target, casterPosition);

    /// <summary>
    /// For a fixed amount and exactly one hit. The damage profile is given by its type here and
    /// looked up in _damageProfiles by the overload for positions; without a type, the predictor
    /// receives a null profile.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null) =>
        GetAttackPrediction(
            caster, target, PositionOf(caster, casterTile), ability, amount, bypassArmor, damageProfileType, defenderInitialHealth, previousHitsPrediction);

    /// <summary>Predicts a single hit.</summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int amount, bool bypassArmor = false,
        DamageProfileType? damageProfileType = null, int? defenderInitialHealth = null, DamagePredictionDamage? previousHitsPrediction = null) =>
        _damagePrediction.GetAttackPrediction(
            caster, casterPosition, target, ability, amount, hits: 1, bypassArmor,
            damageProfileType is { } type ? _damageProfiles.GetValueOrDefault(type) : null, defenderInitialHealth, previousHitsPrediction);

    /// <summary>
    /// Damage and hits are callbacks that are handed on without being called here, so their values
    /// are not known before the predictor runs. The profile is the object itself, not a type to
    /// look up.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, IEntity? casterTile, AbilityOrEffect? ability, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile,
        bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        GetAttackPrediction(
            caster, target, PositionOf(caster, casterTile), ability, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile,
            defenderInitialHealth, previousHitsPrediction, prePredictionAction, postPredictionAction);

    /// <summary>
    /// The predictor expects the position before the target, the reverse of the order in this
    /// signature.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, Func<int> calculateDamageAtTile,
        Func<int> calculateHitsAtTile, bool bypassArmor = false, DamageProfile? damageProfile = null, int? defenderInitialHealth = null,
        DamagePredictionDamage? previousHitsPrediction = null, Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        _damagePrediction.GetAttackPrediction(
            caster, casterPosition, target, ability, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile, defenderInitialHealth,
            previousHitsPrediction, prePredictionAction, postPredictionAction);

    /// <summary>
    /// The entities object takes the place of the separate caster, target and position. Note that
    /// max comes before previousHitsPrediction here but is handed on as the last argument. It has
    /// the same type as defenderInitialHealth, so swapping the two in a positional call still
    /// compiles.
    /// </summary>
    public DamagePredictionResult GetAttackPrediction(
        AbilityEntities entities, Func<int> calculateDamageAtTile, Func<int> calculateHitsAtTile, bool bypassArmor = false,
        DamageProfile? damageProfile = null, int? defenderInitialHealth = null, int? max = null, DamagePredictionDamage? previousHitsPrediction = null,
        Action? prePredictionAction = null, Action? postPredictionAction = null) =>
        _damagePrediction.GetAttackPrediction(
            entities, calculateDamageAtTile, calculateHitsAtTile, bypassArmor, damageProfile, defenderInitialHealth, previousHitsPrediction,
            prePredictionAction, postPredictionAction, max);

    /// <summary>Predicts several hits, each on the target as the earlier hits have left it.</summary>
    public DamagePredictionResult GetMultiHitAttackPrediction(
        IEntity caster, IEntity target, UnitPosition casterPosition, AbilityOrEffect? ability, int damage, DamageProfileType? damageProfile, int hits)
    {
        // The first hit is predicted outside the loop, because it has no earlier damage to build
        // on and its result collects the others. With hits = 3 the loop runs twice, for hit 1 and
        // 2; with hits of 1 or less it does not run, and the result is this one hit.
        var result = GetAttackPrediction(caster, target, casterPosition, ability, damage, damageProfileType: damageProfile);
        for (int hit = 1; hit < hits; hit++)
        {
            // The argument is evaluated before Add changes the result, so each hit sees the damage
            // collected up to the previous one: the third hit starts from the first two. That
            // damage is taken from the default block scenario, whatever other scenarios the result
            // holds.
            result.Add(GetAttackPrediction(
                caster, target, casterPosition, ability, damage, damageProfileType: damageProfile,
                previousHitsPrediction: result.DefaultBlockScenario.Damage));
        }
        return result;
    }

    /// <summary>
    /// Unlike the attack overloads, this hands the tile on as it is, without PositionOf.
    /// </summary>
    public HealPredictionResult GetHealPrediction(IEntity caster, IEntity? casterTile, IEntity target, int amount, HealScope scope) =>
        _damagePrediction.PredictHeal(caster, casterTile, target, amount, scope);

    public RepairPredictionResult GetRepairPrediction(IEntity caster, UnitPosition unitPosition, IEntity target, int amount, HealScope scope) =>
        _damagePrediction.PredictRepair(caster, unitPosition, target, amount, scope);

    public StealPredictionResult GetStealStatPrediction(
        IEntity target, List<List<IEntity>> beneficiaryGroups, StatType targetStatType, StatType benefitStatType, StatAddMode statAddMode, int amount,
        Func<int, int>? amountConversion = null) =>
        _damagePrediction.PredictStealStat(target, beneficiaryGroups, targetStatType, benefitStatType, statAddMode, amount, amountConversion);

    /// <summary>The position of the unit on the tile. Positions of a single tile are cached, because predictions need them very often.</summary>
    private UnitPosition PositionOf(IEntity unit, IEntity? tile)
    {
        // This must come first, since null cannot be a key in the dictionary below and the branch
        // for several tiles needs a real tile.
        if (tile == null) return new(tile);
        // A unit with several tiles attacks from any of them.
        if (unit.GetFeetCount() > 1) return unit.GetTiles(_state).Contains(tile) ? unit.GetUnitPosition(_state) : unit.GetUnitPositionAtTile(tile, _state);
        // On a miss, the assignment inside the call both stores the new position and sets the
        // variable that is returned.
        if (!_tilePositions.TryGetValue(tile, out var position)) _tilePositions.Add(tile, position = new(tile));
        return position;
    }
}
