using KalnCore;

namespace KalnBattle.AI;

/// <summary>The conditions for the use of an ability. The utility in them is the sum of its predictions and its custom utility.</summary>
[Flags]
public enum UseWhen
{
    Always = 0,

    /// <summary>The utility is more than 0.</summary>
    Positive = 1,

    /// <summary>The utility is more than <see cref="ComparablePlaybook{TAbility}.DEFAULT_USE_ABILITY_UTILITY_THRESHOLD"/>.</summary>
    Worthwhile = 2,

    /// <summary>The caster's normal attack from the same position would not kill the target.</summary>
    NormalAttackWouldNotKill = 4,
}

/// <summary>Base of playbooks that predict the result of each use. So the uses of all such abilities of a unit can be compared by their utilities.</summary>
public abstract class ComparablePlaybook<TAbility>(ActiveAbilityType activeAbilityType, UseWhen useWhen = UseWhen.Always)
    : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    public static readonly Fix64 DEFAULT_USE_ABILITY_UTILITY_THRESHOLD = 10;

    public sealed override bool IsComparable => true;
    protected override bool CanBeUsedInTemporaryTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var bucket = new Bucket<UnitAction>(Fix64.MinValue);
        var possibleTargets = GetEligibleTargetsEntities(caster, casterPosition.MainTile, casterPosition.Tiles);
        // Most uses leave the caster on its tile, so the utility of the tile is the same for each target.
        Fix64? placeUtility = null;
        foreach (var target in possibleTargets)
            if (CalculateActionUtility(caster, casterPosition, target, abilityState, customUtility, possibleTargets, ref placeUtility) is { } utility)
                bucket.AddAction(GenerateAction(casterPosition, target, utility));
        return bucket;
    }

    /// <summary>Whether the use is good enough. The utility of the caster's position does not count here.</summary>
    /// <param name="attackHealUtility">The sum of the custom utility and the utility of the predictions.</param>
    protected virtual bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        ((useWhen & UseWhen.Positive) == 0 || attackHealUtility > Fix64.Zero) &&
        ((useWhen & UseWhen.Worthwhile) == 0 || attackHealUtility > DEFAULT_USE_ABILITY_UTILITY_THRESHOLD) &&
        ((useWhen & UseWhen.NormalAttackWouldNotKill) == 0 || !WillNormalAttackKill(caster, target.GetUnit(State), casterPosition));

    /// <summary>An extra utility that is added to that of the predictions. SKIP and REJECT leave the target out, and TAKE chooses it at once.</summary>
    protected virtual Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => Fix64.Zero;

    protected virtual Fix64 CalculateCasterPositionUtility(IEntity caster, UnitPosition casterPosition, AbilityState abilityState) => Fix64.Zero;

    protected virtual List<ProbableDamageEvent>? MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => null;

    protected virtual List<ProbableHealEvent>? MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) => null;
    protected virtual List<ProbableEffectEvent>? MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) => null;

    protected virtual OrderedDictionary<IEntity, RepairPredictionResult>? MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) => null;

    /// <summary>The caster's position after the use.</summary>
    protected virtual UnitPosition MakeFinalTilePrediction(IEntity caster, UnitPosition casterPosition, IEntity target) => casterPosition;

    // Predictions. They use average amounts, calculated once for the main target, and only living and targetable units.

    /// <summary>One hit on each unit that the selector selects for the main target.</summary>
    protected List<ProbableDamageEvent> GenerateAttackPredictions(
        IEntity caster, UnitPosition casterPosition, IEntity mainTarget, ITargetsSelector targets, IAmountFormula damageAmount, Fix64? probability = null,
        bool bypassArmor = false, DamageProfileType? damageProfile = null, Func<IEntity, Fix64>? weightFunc = null)
    {
        var context = AttackContext(caster, casterPosition, mainTarget);
        int amount = damageAmount.CalculateAverage(context);
        var events = new List<ProbableDamageEvent>();
        foreach (var unit in targets.SelectUniqueUnits(context))
            events.Add(GetDamageEventForPrediction(
                unit, probability, weightFunc,
                Query.GetAttackPrediction(caster, unit, casterPosition, ActiveAbilityType, amount, bypassArmor, damageProfile)));
        return events;
    }

    /// <summary>Several hits on each unit that the selector selects for the main target.</summary>
    protected List<ProbableDamageEvent> GenerateMultiHitAttackPredictions(
        IEntity caster, UnitPosition casterPosition, IEntity mainTarget, ITargetsSelector targets, IAmountFormula damageAmount, int hits,
        DamageProfileType? damageProfile = null, Fix64? probability = null, Func<IEntity, Fix64>? weightFunc = null)
    {
        var context = AttackContext(caster, casterPosition, mainTarget);
        int amount = damageAmount.CalculateAverage(context);
        var events = new List<ProbableDamageEvent>();
        foreach (var unit in targets.SelectUniqueUnits(context))
            events.Add(GetDamageEventForPrediction(
                unit, probability, weightFunc,
                Query.GetMultiHitAttackPrediction(caster, unit, casterPosition, ActiveAbilityType, amount, damageProfile, hits)));
        return events;
    }

    /// <summary>Several hits on one target, or on the unit on the target tile.</summary>
    protected List<ProbableDamageEvent> GenerateMultiHitAttackPredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, IAmountFormula damageAmount, int hits, DamageProfileType? damageProfile = null,
        Fix64? probability = null) =>
        GenerateMultiHitAttackPredictions(caster, casterPosition, target, DSL.Entity(target), damageAmount, hits, damageProfile, probability);

    /// <summary>Several hits on each unit. Each unit is the main target of its own hits.</summary>
    protected List<ProbableDamageEvent> GenerateMultiHitAttackPredictionsOnEach(
        IEntity caster, UnitPosition casterPosition, IEnumerable<IEntity> units, IAmountFormula damageAmount, int hits, DamageProfileType? damageProfile = null,
        Fix64? probability = null)
    {
        var events = new List<ProbableDamageEvent>();
        foreach (var unit in units)
            events.AddRange(GenerateMultiHitAttackPredictions(caster, casterPosition, unit, damageAmount, hits, damageProfile, probability));
        return events;
    }

    /// <summary>Several hits on random units of a selection. The probability of each prediction is the chance that its unit is hit.</summary>
    /// <param name="maxTargets">The number of units that are hit.</param>
    protected List<ProbableDamageEvent> GenerateSecondaryAttackPredictions(
        IEntity caster, UnitPosition casterPosition, IEntity mainTarget, ITargetsSelector targets, int maxTargets, IAmountFormula damageAmount, int hits,
        DamageProfileType? damageProfile = null)
    {
        int count = GetEntitiesFromSelector(targets, caster, casterPosition, mainTarget).Count;
        var probability = maxTargets < count ? (Fix64)maxTargets / count : Fix64.One;
        return GenerateMultiHitAttackPredictions(caster, casterPosition, mainTarget, targets, damageAmount, hits, damageProfile, probability);
    }

    /// <summary>The same hits on the main target and on some random others.</summary>
    protected List<ProbableDamageEvent> GenerateMainAndSecondaryAttackPredictions(
        IEntity caster, UnitPosition casterPosition, IEntity mainTarget, ITargetsSelector others, int maxOthers, IAmountFormula damageAmount, int hits,
        DamageProfileType? damageProfile) =>
    [
        .. GenerateMultiHitAttackPredictions(caster, casterPosition, mainTarget, damageAmount, hits, damageProfile),
        .. GenerateSecondaryAttackPredictions(caster, casterPosition, mainTarget, others, maxOthers, damageAmount, hits, damageProfile),
    ];

    protected static ProbableDamageEvent GetDamageEventForPrediction(
        IEntity target, Fix64? probability, Func<IEntity, Fix64>? weightFunc, DamagePredictionResult prediction) =>
        new(target, prediction, probability, weightFunc?.Invoke(target));

    /// <summary>The health that the targets lose.</summary>
    protected List<ProbableDamageEvent> GenerateStealHealthDamagePredictions(
        IEntity caster, IEntity? casterTile, IEntity mainTarget, ITargetsSelector targetSelector, IAmountFormula healthAmount, Fix64? probability = null)
    {
        var context = new AbilityEntities(caster: caster, target: mainTarget, casterTile: casterTile);
        if (targetSelector.SelectUnit(context) is not { } victim) return [];
        var steal = PredictSteal(victim, [], healthAmount.CalculateAverage(context));
        int stolen = -steal.RemainingTargetStatAmountChange;
        var health = new MinMaxDamage(stolen, stolen);
        var prediction = new DamagePredictionResult
        {
            CurrentHealth = steal.CurrentRemainingTargetStatAmount,
            AccurateHealthDamage = health,
            DefaultScenario = new(100, new(health, default, default)),
            BlockScenarios = [],
        };
        return [new(victim, prediction, probability)];
    }

    /// <summary>The health that the beneficiaries gain.</summary>
    protected List<ProbableHealEvent> GenerateStealHealthHealPredictions(
        IEntity caster, IEntity? casterTile, IEntity mainTarget, ITargetsSelector targetSelector, IReadOnlyList<ITargetsSelector> beneficiarySelectorGroups,
        IAmountFormula healthAmount, Fix64? probability = null)
    {
        var context = new AbilityEntities(caster: caster, target: mainTarget, casterTile: casterTile);
        if (targetSelector.SelectUnit(context) is not { } victim) return [];
        List<List<IEntity>> groups = [];
        foreach (var selector in beneficiarySelectorGroups) groups.Add(selector.SelectUniqueUnits(context));
        var events = new List<ProbableHealEvent>();
        var steal = PredictSteal(victim, groups, healthAmount.CalculateAverage(context));
        foreach (var (beneficiary, change) in steal.DistributionPredictionResult.DistributionPredictionResults)
            events.Add(new(beneficiary, new HealPredictionResult(0, change.TotalChangeRemaining), probability));
        return events;
    }

    protected List<ProbableHealEvent> GenerateHealPredictions(
        IEntity caster, IEntity? casterTile, IEntity mainTarget, ITargetsSelector targets, IAmountFormula healAmount, HealScope scope = HealScope.Unit,
        Fix64? probability = null)
    {
        var context = new AbilityEntities(
            caster: caster, owner: caster, target: mainTarget, targetTiles: mainTarget.GetTiles(State), casterTile: casterTile);
        int amount = healAmount.CalculateAverage(context);
        var events = new List<ProbableHealEvent>();
        foreach (var unit in targets.SelectUniqueUnits(context))
            events.Add(new(unit, Query.GetHealPrediction(caster, casterTile, unit, amount, scope), probability));
        return events;
    }

    private AbilityEntities AttackContext(IEntity caster, UnitPosition casterPosition, IEntity mainTarget) => new(
        caster: caster, owner: caster, target: mainTarget, targetTiles: mainTarget.GetTiles(State), casterTile: casterPosition.MainTile,
        casterTiles: casterPosition.Tiles);

    private StealPredictionResult PredictSteal(IEntity victim, List<List<IEntity>> beneficiaries, int amount) =>
        Query.GetStealStatPrediction(victim, beneficiaries, StatType.Health, StatType.Health, StatAddMode.FillUp, amount);

    /// <returns>The utility of the use; null when the use is out of the question.</returns>
    private Fix64? CalculateActionUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, UtilityDefinition? customUtility,
        IReadOnlyList<IEntity> possibleTargets, ref Fix64? placeUtility)
    {
        var utility = Fix64.Zero;
        var use = UtilityAttackCase.Base(caster, casterPosition, target, ActiveAbilityType);
        if (customUtility is { Buckets.Length: > 0 })
        {
            utility = UtilityDecider.CalculateUtility(use, customUtility.Buckets[0], static (attack, term) => term.EvaluateAttack(attack));
            if (utility == BaseUtility.SKIP || utility == BaseUtility.REJECT) return null;
            if (utility == BaseUtility.TAKE) return utility;
        }
        var custom = CalculateCustomUtility(caster, casterPosition, target, abilityState, possibleTargets);
        if (custom == BaseUtility.SKIP || custom == BaseUtility.REJECT) return null;
        if (custom == BaseUtility.TAKE) return custom;

        utility += custom + CalculateUtilityFromPredictions(caster, casterPosition, target, abilityState, out var harmsFriends);
        if (harmsFriends && utility <= Fix64.Zero || !ShouldExecute(caster, casterPosition, target, utility)) return null;
        return utility + CalculateCasterPositionUtility(caster, casterPosition, abilityState) + GetUtility(UtilityType.TanglithNet_FirstAttack).EvaluateAttack(use)
            + CalculateUtilityFromTilePrediction(caster, casterPosition, target, ref placeUtility);
    }

    private Fix64 CalculateUtilityFromPredictions(IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, out bool harmsFriends)
    {
        var utility = Fix64.Zero;
        var tile = casterPosition.MainTile;
        harmsFriends = false;
        foreach (var damage in MakeDamagePredictions(caster, casterPosition, target, abilityState) ?? [])
        {
            var worth = CalculateUtilityFromDamageEvent(damage, caster, casterPosition);
            harmsFriends |= worth < Fix64.Zero && SpareFriendsUtility.IsWanted(UtilitiesDatabase);
            utility += worth;
        }
        foreach (var heal in MakeHealPredictions(caster, tile, target, abilityState) ?? [])
            utility += CalculateUtilityFromHealEvent(heal, caster, casterPosition);
        foreach (var effect in MakeEffectPredictions(caster, tile, target, abilityState) ?? [])
            utility += effect.Probability * GetUtility(UtilityType.AddedTileEffects).EvaluateAttack(
                UtilityAttackCase.ForEffect(caster, casterPosition, effect.Target, effect.EffectType));
        foreach (var (unit, repair) in MakeRepairPredictions(caster, tile, target, abilityState) ?? [])
            utility += GetUtility(UtilityType.Repair).EvaluateRepair(
                UtilityAttackCase.ForRepairPrediction(caster, casterPosition, unit, repair, ActiveAbilityType.Repair));
        return utility;
    }

    private Fix64 CalculateUtilityFromTilePrediction(IEntity caster, UnitPosition casterPosition, IEntity target, ref Fix64? placeUtility)
    {
        var final = MakeFinalTilePrediction(caster, casterPosition, target);
        if (final.IsEmpty()) return Fix64.Zero;
        var utility = ReferenceEquals(final.Tiles, casterPosition.Tiles)
            ? placeUtility ??= GetMovementUtility(caster, casterPosition)
            : GetMovementUtility(caster, final);
        return target.IsBoss() ? utility / CombinedMax(target) : utility;
    }

    private static Fix64 CombinedMax(IEntity unit) =>
        (Fix64)unit.GetStat(StatType.Health, StatPart.Maximum) + 1 + unit.GetStat(StatType.Shield, StatPart.Maximum) + 1;
}
