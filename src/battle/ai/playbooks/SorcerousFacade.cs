/*
 * Rates a cast by the tile it takes the caster to and by the damage to the unit that the ability
 * picks from the caster's position. The target handed to these methods stands for the destination,
 * so the struck unit is looked up separately by GetStrikeTarget. The best reachable tile is
 * computed on first need and kept in a field until ResetCaches.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Scores the caster's new tile as well as the damage, because the ability moves the caster and attacks the nearest unit.</summary>
public sealed class SorcerousFacadePlaybook() : ComparablePlaybook<SorcerousFacadeAbility>(ActiveAbilityType.SorcerousFacade, UseWhen.NormalAttackWouldNotKill)
{
    /// <summary>The utility of the best tile that the caster can reach, cached for one search.</summary>
    private Fix64? _bestTileUtility;

    /// <summary>
    /// The field does not record whose tiles it measured, so it must be cleared before another
    /// caster or a changed board is evaluated.
    /// </summary>
    public override void ResetCaches() => _bestTileUtility = null;

    /// <summary>
    /// With nobody to strike, only a destination as good as the best reachable tile will do.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        (GetStrikeTarget(caster, casterPosition) != null || GetUtilityOf(caster, target) >= GetBestTileUtility(caster))
        && base.ShouldExecute(caster, casterPosition, target, attackHealUtility);

    /// <summary>
    /// A destination worth 5 reached from a position worth 3 gives 2; a worse destination gives a
    /// negative value.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) =>
        GetUtilityOf(caster, target) - GetMovementUtility(caster, casterPosition);

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        if (GetStrikeTarget(caster, casterPosition) is not { } struck) return [];
        var config = Ability.Config;
        int damage = new MinMaxDamage(
            config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState), config.GetVariableForLevel(AbilityVariableType.maxDmg, abilityState)).Avg;
        // The struck unit takes a normal attack as well as the ability's own hits.
        return
        [
            new(struck, Query.GetNormalAttackPrediction(caster, struck, casterPosition)),
            .. GenerateMultiHitAttackPredictions(caster, casterPosition, struck, DSL.Direct(damage), Ability.GetHits()),
        ];
    }

    private IEntity? GetStrikeTarget(IEntity caster, UnitPosition position) =>
        Ability.GetTarget().SelectUnit(new AbilityEntities(caster: caster, casterTile: position.MainTile, casterTiles: position.Tiles));

    private Fix64 GetUtilityOf(IEntity caster, IEntity target) => GetMovementUtility(caster, new UnitPosition(target.GetMainTile(State)));

    private Fix64 GetBestTileUtility(IEntity caster)
    {
        if (_bestTileUtility is { } known) return known;
        var best = Fix64.MinValue;
        foreach (var tile in Query.GetCurrentAndMovableTilesOf(caster)) best = Fix64.Max(best, GetMovementUtility(caster, new UnitPosition(tile)));
        _bestTileUtility = best;
        return best;
    }
}
