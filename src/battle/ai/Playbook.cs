using KalnCore;

namespace KalnBattle.AI;

/// <param name="TileUtilityDiff">The utility that the target's tile would lose.</param>
public readonly record struct TargetWithTileUtilityDiff(IEntity Target, Fix64 TileUtilityDiff);

public readonly record struct TargetWithTileUtility(IEntity Target, Fix64 TileUtility);

/// <summary>Base of playbooks that know the class of their ability. A playbook that is named after the ability type, with "Playbook" at the end, needs no registration.</summary>
public abstract class Playbook<TAbility>(ActiveAbilityType activeAbilityType) : BasePlaybook(activeAbilityType) where TAbility : class
{
    protected TAbility Ability { get; private set; } = null!;

    /// <summary>Scores a tile as a place for a unit.</summary>
    protected IUtility TileUtility => field ??= GetUtility(UtilityType.Tile);

    public override void Init(JudgeServices services)
    {
        base.Init(services);
        Ability = GetAbility(ActiveAbilityType)!;
    }

    protected TAbility? GetAbility(ActiveAbilityType abilityType) => AbilitiesDatabase.GetActive(abilityType) as TAbility;

    /// <summary>The first part of the triggered ability.</summary>
    protected TPart? GetAbility<TPart>(TriggeredAbilityType abilityType) where TPart : class => GetPart<TPart>(abilityType, 0);

    /// <summary>The second part of the triggered ability.</summary>
    protected TPart? GetAbility_2<TPart>(TriggeredAbilityType abilityType) where TPart : class => GetPart<TPart>(abilityType, 1);

    /// <summary>The state of the ability, which the caster must have.</summary>
    protected AbilityState GetAbilityState(IEntity caster) => caster.GetAbilityState(ActiveAbilityType)!.Value;

    protected IUtility GetUtility(UtilityType type) => UtilitiesDatabase.GetUtility(type, UtilityConfigCollectionType.Default);

    /// <summary>A weight of the active abilities; 0 when it is not configured.</summary>
    protected Fix64 GetUtilityValue(string name) =>
        UtilitiesDatabase.GetUtilityConfig(UtilityType.ActiveAbilities, UtilityConfigCollectionType.Default).Get(name);

    protected Fix64 GetMovementUtility(IEntity unit, UnitPosition position) =>
        TileUtility.EvaluateMovement(new UtilityMovementCase(unit, position, null, ActiveAbilityType, null));

    /// <summary>The average distance from the tile to the units; 0 when there are none.</summary>
    protected int GetAverageDistance(IEntity? tile, List<IEntity> units)
    {
        int sum = 0, count = 0;
        foreach (var unit in units)
        {
            // Burrowed units are alive, but have no tile.
            if (unit.GetMainTile(State) == null) continue;
            sum += Query.GetDistance(tile, unit);
            count++;
        }
        return count == 0 ? 0 : sum / count;
    }

    // The utility of predicted events

    protected Fix64 CalculateUtilityFromDamageEvent(ProbableDamageEvent damageEvent, IEntity caster, UnitPosition casterPosition) =>
        damageEvent.Probability * damageEvent.Weight * GetUtility(UtilityType.Damage).EvaluateAttack(
            UtilityAttackCase.ForDamagePrediction(caster, casterPosition, damageEvent.Target, damageEvent.DamagePrediction, ActiveAbilityType));

    protected Fix64 CalculateUtilityFromDamageEvent(
        IEntity caster, IEntity target, UnitPosition casterPosition, int damage, DamageProfileType? damageProfile, int hits) =>
        CalculateUtilityFromDamageEvent(
            new ProbableDamageEvent(
                target, Query.GetMultiHitAttackPrediction(caster, target, casterPosition, ActiveAbilityType, damage, damageProfile, hits)),
            caster, casterPosition);

    protected Fix64 CalculateUtilityFromDamageEvent(AbilityEntities targetAsEntities, int damage, DamageProfileType? damageProfile, int hits) =>
        CalculateUtilityFromDamageEvent(
            targetAsEntities.Caster, targetAsEntities.Target, targetAsEntities.CasterPosition, damage, damageProfile, hits);

    protected Fix64 CalculateUtilityFromHealEvent(ProbableHealEvent healEvent, IEntity caster, UnitPosition casterPosition) =>
        healEvent.Probability * GetUtility(UtilityType.Heal).EvaluateAttack(
            UtilityAttackCase.ForHealPrediction(caster, casterPosition, healEvent.Target, healEvent.HealPrediction, ActiveAbilityType.Heal));

    // Pushing and pulling

    /// <summary>The highest utility that the target can lose when it is moved to one of the tiles; 0 when it loses nothing.</summary>
    /// <param name="getDisplacementTiles">The tiles that the target can be moved to, for the tile of the caster and the target.</param>
    protected TargetWithTileUtilityDiff GetTargetUtilityDiffOnDisplace(
        IEntity? actionTile, Func<IEntity, IEntity, List<IEntity>> getDisplacementTiles, IEntity target)
    {
        var result = new TargetWithTileUtilityDiff(target, Fix64.Zero);
        if (actionTile == null || !target.IsDisplaceable()) return result;
        var current = At(target.GetMainTile(State)!);
        foreach (var tile in getDisplacementTiles(actionTile, target))
        {
            var loss = current - At(tile);
            if (loss > result.TileUtilityDiff) result = new(target, loss);
        }
        return result;

        Fix64 At(IEntity tile) => TileUtility.EvaluateAttack(UtilityAttackCase.Base(target, tile, tile, ActiveAbilityType));
    }

    /// <summary>The eligible target that would lose the most; null when no target would lose anything.</summary>
    /// <inheritdoc cref="GetTargetUtilityDiffOnDisplace"/>
    protected TargetWithTileUtilityDiff? GetTargetWithBiggestUtilityDiffOnDisplace(
        IEntity unit, IEntity actionTile, Func<IEntity, IEntity, List<IEntity>> getDisplacementTiles)
    {
        TargetWithTileUtilityDiff? biggest = null;
        foreach (var target in GetEligibleTargetsEntities(unit, actionTile))
        {
            var result = GetTargetUtilityDiffOnDisplace(actionTile, getDisplacementTiles, target);
            if (result.TileUtilityDiff > (biggest?.TileUtilityDiff ?? Fix64.Zero)) biggest = result;
        }
        return biggest;
    }

    protected List<IEntity> GetPushableTiles(IEntity casterTile, IEntity target) =>
        target.IsDisplaceable() ? GetEmptyOrSteppableTiles(Query.GetMinimumTiles180BehindFromTile(casterTile, target)) : [];

    protected List<IEntity> GetEnemiesBehind(IEntity caster, IEntity casterTile, IEntity target) =>
        GetEnemiesOnTiles(Query.GetAllTilesBehind(casterTile, target), caster);

    protected IEntity? GetEnemyDirectlyBehind(IEntity caster, IEntity? casterTile, IEntity target) =>
        GetFirstEnemyOnTile(Query.GetMinimumTiles180BehindFromTile(casterTile, target), caster);

    protected List<IEntity> GetEmptyOrSteppableTiles(List<IEntity> tiles) => tiles.FindAll(tile => tile.IsEmptyOrSteppable(State));

    /// <summary>The first living and targetable enemy on the tiles; null when there is none.</summary>
    protected IEntity? GetFirstEnemyOnTile(List<IEntity> tiles, IEntity referenceUnit) =>
        GetEnemiesOnTiles(tiles, referenceUnit) is [var first, ..] ? first : null;

    /// <summary>The entities that a selector of the ability selects for a caster at the position.</summary>
    protected List<IEntity> GetEntitiesFromSelector(ITargetsSelector selector, IEntity caster, UnitPosition casterPosition, IEntity target) =>
        selector.Select(new AbilityEntities(caster: caster, target: target, targetTiles: target.GetTiles(State), casterTile: casterPosition.MainTile));

    private List<IEntity> GetEnemiesOnTiles(List<IEntity> tiles, IEntity unit) =>
        DSL.Enemies(DSL.Entity(unit), DSL.Entities(tiles)).SelectUniqueUnits();

    private TPart? GetPart<TPart>(TriggeredAbilityType abilityType, int index) where TPart : class =>
        AbilitiesDatabase.GetTriggered(abilityType) is var parts && index < parts.Count ? parts[index] as TPart : null;
}
