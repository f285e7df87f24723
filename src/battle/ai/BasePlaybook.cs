using KalnCore;

namespace KalnBattle.AI;

/// <summary>One way to use an ability: creates an action for a caster on a tile; null when the way does not fit.</summary>
/// <param name="weight">The priority of the action. An action with a higher weight is preferred, whatever the utilities are.</param>
public sealed class PlaybookStrategy(Func<IEntity, IEntity, BucketAction<UnitAction>?> generateAction, int weight)
{
    public readonly Func<IEntity, IEntity, BucketAction<UnitAction>?> GenerateAction = generateAction;
    public readonly int Weight = weight;
}

/// <summary>Base of all playbooks of active abilities. It checks whether the ability is worth a search, finds its targets, and creates the actions. One object serves all units of a battle.</summary>
public abstract class BasePlaybook(ActiveAbilityType activeAbilityType) : Judge, IPlaybook
{
    protected readonly ActiveAbilityType ActiveAbilityType = activeAbilityType;

    protected IUtilityDecider UtilityDecider { get; private set; } = null!;

    public virtual bool IsComparable => false;
    public virtual bool CanHandleNullCasterTile => false;

    public override void Init(JudgeServices services)
    {
        base.Init(services);
        UtilityDecider = new UtilityDecider(services.UtilitiesDatabase);
    }

    public virtual bool ShouldEvaluate(IEntity unit) => Draw(GetUseProbability(unit));
    public virtual bool ShouldEvaluate(IEntity unit, ICollection<UnitPosition> actionTiles) => Draw(GetUseProbability(unit, actionTiles));

    public virtual bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions)
    {
        if (!CanBeUsedInTemporaryTile)
            foreach (var tile in position.Tiles ?? [])
                if (tile.IsTemporary()) return false;
        return IsValidTileForAbility(unit, position, possiblePositions);
    }

    public Bucket<UnitAction>? Evaluate(IEntity caster, UnitPosition casterPosition, UtilityDefinition? customUtility) =>
        caster.GetAbilityState(ActiveAbilityType) is { } abilityState ? EvaluateInternal(caster, casterPosition, abilityState, customUtility) : null;

    public virtual void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles) { }
    public virtual void ResetCaches() { }

    protected virtual bool CanBeUsedInTemporaryTile => false;
    protected virtual bool IsValidTileForAbility(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) => true;

    /// <summary>The probability that the ability is considered at all. A random number is drawn only when it is between 0 and 1.</summary>
    protected virtual Fix64 GetUseProbability(IEntity unit) => Fix64.One;

    /// <inheritdoc cref="GetUseProbability(IEntity)"/>
    protected virtual Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) => Fix64.One;

    protected abstract Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility);

    /// <summary>Whether a valid target is worth an evaluation. Irrelevant objects and units of the environment are not.</summary>
    protected virtual bool ShouldEvaluateTarget(IEntity target) =>
        !(target.IsUnit() && target.CurrentOwnerIsEnvironment(State)) && !target.IsIrrelevantObject();

    // Targets of the ability, for a position or for its tiles

    /// <summary>The targets in the order in which the battle returns them. The caller may change the set.</summary>
    protected OrderedSet<IEntity> GetEligibleTargetsEntities(IEntity caster, UnitPosition possibleCasterPosition)
    {
        var targets = Query.GetValidTargets(caster, possibleCasterPosition, ActiveAbilityType).AllTargets;
        targets.RemoveWhere(target => !ShouldEvaluateTarget(target));
        return targets;
    }

    /// <inheritdoc cref="GetEligibleTargetsEntities(IEntity, UnitPosition)"/>
    protected OrderedSet<IEntity> GetEligibleTargetsEntities(IEntity caster, IEntity? possibleCasterTile) =>
        GetEligibleTargetsEntities(caster, new UnitPosition(possibleCasterTile));

    /// <summary>The targets of a unit with several tiles are sought from its whole platform, those of any other unit from its main tile.</summary>
    protected OrderedSet<IEntity> GetEligibleTargetsEntities(IEntity caster, IEntity? casterMainTile, List<IEntity>? bossPlatform) =>
        caster.GetFeetCount() > 1 ? GetEligibleTargetsEntities(caster, new UnitPosition(bossPlatform)) : GetEligibleTargetsEntities(caster, casterMainTile);

    /// <summary>The eligible targets, each with the other entities that the selectors of the ability need: caster, owner and the tiles of caster and target.</summary>
    protected List<AbilityEntities> GetEligibleTargetsSelectable(IEntity caster, UnitPosition possibleCasterPosition)
    {
        var targets = GetEligibleTargetsEntities(caster, possibleCasterPosition);
        var contexts = new List<AbilityEntities>(targets.Count);
        foreach (var target in targets)
            contexts.Add(new AbilityEntities(
                caster: caster, owner: caster, target: target, targetTile: target.GetMainTile(State), targetTiles: target.GetTiles(State),
                casterTile: possibleCasterPosition.MainTile, casterTiles: possibleCasterPosition.Tiles));
        return contexts;
    }

    /// <inheritdoc cref="GetEligibleTargetsSelectable(IEntity, UnitPosition)"/>
    protected List<AbilityEntities> GetEligibleTargetsSelectable(IEntity caster, IEntity? possibleCasterTile) =>
        GetEligibleTargetsSelectable(caster, new UnitPosition(possibleCasterTile));

    protected OrderedSet<IEntity> GetEligibleTargetsForNormalAttack(IEntity caster, UnitPosition casterPosition) =>
        Query.GetValidTargets(caster, casterPosition, caster.GetNormalAttackType()).AllTargets;

    /// <summary>The targets from all tiles that the unit can reach.</summary>
    protected ValidTargets GetAllNormalAttackTargets(IEntity unit) =>
        Query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, unit.GetNormalAttackType());

    /// <inheritdoc cref="GetAllNormalAttackTargets"/>
    protected ValidTargets GetAllValidTargetsFromAllPossibleMovementTiles(IEntity unit) =>
        Query.GetAllValidTargetsFromAllPossibleMovementTiles(unit, ActiveAbilityType);

    /// <summary>All living units that are no friends of the unit.</summary>
    protected OrderedSet<IEntity> GetAllEnemies(IEntity unit)
    {
        var units = Query.GetAllAliveUnits();
        units.RemoveWhere(other => Query.AreFriends(unit, other, UnitTeamSelectionType.ByCurrentTeam));
        return units;
    }

    // What the normal attack could do from all tiles that the unit can reach

    protected bool EnemyMightBeKilledWithNormalAttack(IEntity attacker) => AnyNormalAttack(attacker, static prediction => prediction.MightBeKill);
    protected bool EnemyWillBeKilledWithNormalAttack(IEntity attacker) => AnyNormalAttack(attacker, static prediction => prediction.WillBeKill);
    protected bool EnemyCouldBeDamagedWithNormalAttack(IEntity attacker) => GetAllNormalAttackTargets(attacker).AllTargets.Count > 0;

    protected bool WillNormalAttackKill(IEntity caster, IEntity? target, UnitPosition casterPosition) =>
        target != null && Query.GetNormalAttackPrediction(caster, target, casterPosition).WillBeKill;

    protected bool WillNormalAttackKill(AbilityEntities entities) => WillNormalAttackKill(entities.Caster, entities.Target, entities.CasterPosition);

    // Actions

    protected BucketAction<UnitAction> GenerateAction(UnitPosition position, IEntity? target, Fix64 utility) =>
        new(new UnitAction(position, target, ActiveAbilityType), utility);

    protected BucketAction<UnitAction> GenerateAction(IEntity tile, IEntity target, Fix64 utility) =>
        GenerateAction(new UnitPosition(tile), target, utility);

    /// <summary>A bucket with this action; an empty one when the action is worth less than the minimum.</summary>
    protected Bucket<UnitAction> GenerateBucket(UnitPosition position, IEntity? target, Fix64 utility, Fix64? minUtility = null)
    {
        var bucket = new Bucket<UnitAction>(minUtility);
        bucket.AddAction(GenerateAction(position, target, utility));
        return bucket;
    }

    /// <summary>Scores the use on each eligible target. The bucket keeps the best action, and the first one among equals.</summary>
    /// <param name="score">The utility of the use; null leaves the target out.</param>
    /// <param name="minUtility">The lowest utility that a use must have.</param>
    /// <param name="fromWholePosition">Whether the targets are sought from all tiles of the position instead of its main tile.</param>
    protected Bucket<UnitAction> ScoreTargets(
        IEntity caster, UnitPosition casterPosition, Func<AbilityEntities, Fix64?> score, Fix64? minUtility = null, bool fromWholePosition = false)
    {
        var bucket = new Bucket<UnitAction>(minUtility);
        // A unit with several tiles cannot stand on only one of them.
        var isWhole = fromWholePosition || casterPosition.Tiles?.Count == 1 || caster.GetFeetCount() > 1;
        var from = isWhole ? casterPosition : new UnitPosition(casterPosition.MainTile);
        foreach (var context in GetEligibleTargetsSelectable(caster, from))
            if (score(context) is { } utility) bucket.AddAction(GenerateAction(casterPosition, context.Target, utility));
        return bucket;
    }

    /// <summary>All targets have the same utility, so the bucket keeps the first one.</summary>
    protected Bucket<UnitAction> GenerateBucketWithActionForEveryEligibleTarget(IEntity caster, UnitPosition allCasterFeetTiles) =>
        ScoreTargets(caster, allCasterFeetTiles, static _ => (Fix64)3 / 2, minUtility: 1, fromWholePosition: true);

    /// <summary>Takes the action of the first strategy that finds one, even if a later strategy has a higher weight.</summary>
    protected static Bucket<UnitAction> GenerateBucketWithMultipleStrategies(
        IReadOnlyList<PlaybookStrategy> strategies, IEntity unit, UnitPosition unitPosition)
    {
        var bucket = new Bucket<UnitAction>();
        foreach (var strategy in strategies)
        {
            if (strategy.GenerateAction(unit, unitPosition.MainTile!) is not { } action) continue;
            bucket.AddActionToBucket(strategy.Weight, action);
            break;
        }
        return bucket;
    }

    private bool AnyNormalAttack(IEntity attacker, Func<DamagePredictionResult, bool> condition)
    {
        foreach (var (position, targets) in GetAllNormalAttackTargets(attacker).TargetsByPosition)
            foreach (var target in targets)
                if (condition(Query.GetNormalAttackPrediction(attacker, target, position))) return true;
        return false;
    }

    private bool Draw(Fix64 probability) => probability >= Fix64.One || probability > Fix64.Zero && Random.NextBool(probability);
}
