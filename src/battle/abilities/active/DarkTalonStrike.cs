/*
 * Looks from the target in each direction for an unbroken line of enemies, then pins and strikes
 * them one after another. FindLongestChainOfEnemies compares the lines that GetChain collects, and
 * ExecuteBehaviour gives the first unit the main damage and the rest the second damage, profile
 * and hit count.
 */
namespace KalnBattle;

/// <summary>Runs through a line of enemies that begins with the target: the longest one, and among equally long ones the straightest.</summary>
public sealed class DarkTalonStrikeAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.IfRangedCaster, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    private const int FullCircle = 360;

    public List<IEntity> FindLongestChainOfEnemies(IEntity caster, IEntity target)
    {
        // The neighbouring tile of the caster that lies nearest to the target defines what
        // straight ahead means. Without neighbours the result is empty and nothing is struck.
        var nextToCaster = DSL.SortByDistance(DSL.Get([.. BattleQuery.GetAdjacentTiles(caster)]), DSL.Get(target)).Select();
        if (nextToCaster.Count == 0) return [];

        var ahead = BattleQuery.GetVector(caster, nextToCaster[0]);
        List<IEntity> best = [target];
        // Starts above the angles to be compared, so a first line of equal length can still win.
        // Of lines with 3 tiles at 60 degrees, 3 at 0 and 2 at 0, the second is chosen.
        int bestAngle = FullCircle;
        foreach (var tile in DSL.SurroundingTiles(DSL.Get(target), includeCenter: false).Select())
        {
            var direction = BattleQuery.GetVector(target, tile);
            var chain = GetChain(caster, target, direction);
            int angle = BattleQuery.GetAngleBetweenVectors(ahead, direction);
            if (chain.Count > best.Count || chain.Count == best.Count && angle < bestAngle) (best, bestAngle) = (chain, angle);
        }
        // Length was compared in tiles, but the result holds units, each once, so a large unit on
        // two tiles is struck once.
        return DSL.Get(best).SelectUniqueUnits();
    }

    private List<IEntity> GetChain(IEntity caster, IEntity start, KalnVector direction)
    {
        List<IEntity> chain = [start];
        // Without a direction the next tile is the tile itself, so the loop must end there.
        for (var tile = start.GetMainTile(State); BattleQuery.GetTileInDirection(tile, direction) is { } next && !next.Equals(tile); tile = next)
        {
            // An empty tile or a friend ends the line, even if more enemies stand behind it.
            if (DSL.Get(next).SelectUnit() is not { } unit || unit.IsFriend(caster, State)) break;
            chain.Add(next);
        }
        return chain;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var chain = FindLongestChainOfEnemies(entities.Caster, entities.Target);
        for (int i = 0; i < chain.Count; i++)
        {
            var unit = DSL.Get(chain[i]);
            var strike = i == 0
                ? StrikeWithAbility(unit, MinMaxDamage(abilityState))
                : DSL.AttackWithAbilityDamage(DSL.Caster, unit, MinMaxDamage2(abilityState), Config.GetDamageProfile2(), GetHits2(), AbilityType);
            Execute(DSL.Group(DSL.AddEffect(EffectType.Pinned, AbilityStateReference, unit) + strike, unit, GroupType.DarkTalon), entities);
        }
    }
}
