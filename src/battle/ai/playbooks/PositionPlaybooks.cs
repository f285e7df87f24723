/*
 * Decides whether, from which position and at what score the AI uses abilities that move the
 * caster, displace others or change a stance. ShouldEvaluate and GetUseProbability, where
 * overridden, answer for the unit as a whole; EvaluateInternal then gets one candidate position
 * and returns a bucket of scored actions, with an empty bucket or a null score meaning that
 * nothing is offered. ADisplacingPlaybook fixes a search with two strategies, and
 * APushingChargePlaybook fills in the second with a cached tile value that ResetCaches must clear
 * between searches. One triggered playbook works differently: it adds the utility of extra hits to
 * an attack that is being scored.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the current roster that change the caster's place or stance.

/// <summary>
/// Switches to sweeping blows when they would reach more than the target, but not at the price of a kill that a plain blow brings.
/// </summary>
public sealed class CorranditeGreatswordPlaybook() : Playbook<CorranditeGreatswordAbility>(ActiveAbilityType.CorranditeGreatsword)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Other positions yield nothing, because ShouldSweep already looks at the attacks from all
        // the positions that the caster could take. The stance is therefore settled before the
        // move.
        if (casterPosition != caster.GetUnitPosition(State)) return new();
        bool inSweep = caster.HasEffect(State, EffectType.CorranditeGreatswordSweep, onlyActive: false);
        // The ability serves both directions: it is offered when the wish and the present stance
        // differ, so a caster that sweeps without need switches back. Equal values, true and true
        // or false and false, give an empty bucket.
        return ShouldSweep(caster) == inSweep ? new() : GenerateBucket(casterPosition, caster, int.MaxValue);
    }

    /// <summary>
    /// A kill that also sweeps decides for sweeping at once, even if a plain kill was found
    /// earlier. Otherwise a plain kill decides against it, and without a kill one position with
    /// additional targets is enough. No targets at all gives false.
    /// </summary>
    private bool ShouldSweep(IEntity caster)
    {
        bool canKill = false, canSweep = false;
        foreach (var (position, targets) in GetAllNormalAttackTargets(caster).TargetsByPosition)
        {
            foreach (var target in targets)
            {
                bool sweeps = Sweeps(position.MainTile!, target);
                canSweep |= sweeps;
                if (!WillNormalAttackKill(caster, target, position)) continue;
                if (sweeps) return true;
                canKill = true;
            }
        }
        return canSweep && !canKill;

        // Asks for the additional targets as if the caster stood on the given tile, not where it
        // stands now.
        bool Sweeps(IEntity tile, IEntity target) => CorranditeGreatswordAbility.GetSweepAdditionalTargets(DSL)
            .SelectUniqueUnits(new AbilityEntities(caster: caster, target: target, casterTile: tile)).Count > 0;
    }
}

/// <summary>What a sweeping blow does to those beside the target.</summary>
public sealed class CorranditeGreatsword_NormalAttackAdditionalDamagePlaybook()
    : TriggeredAbilityPlaybook<CorranditeGreatsword_NormalAttackAdditionalDamageAbility>(
        TriggeredAbilityType.CorranditeGreatsword_NormalAttackAdditionalDamage)
{
    /// <summary>
    /// Sums the utility of the predicted hits on the additional targets, leaving out the main
    /// target's own damage. The result is zero for an attack that is not a regular one and for a
    /// sweep that finds nobody else.
    /// </summary>
    public override Fix64 CalculateAttackUtility(UtilityAttackCase utilityCase, UtilityConfig utilityConfig)
    {
        if (!IsRegularAttack(utilityCase)) return Fix64.Zero;
        // The tiles come from the attack case, so the sweep is judged from the position under
        // evaluation.
        var context = new AbilityEntities(
            caster: utilityCase.Caster, target: utilityCase.Target, targetTiles: utilityCase.Target.GetTiles(State),
            casterTiles: utilityCase.CasterPosition.Tiles, currentAbilityOrEffect: utilityCase.AbilityType);
        // Damage and hits are averaged once and then shared by all the additional targets.
        int damage = CorranditeGreatswordAbility.GetAdditionalTargetsDamage(DSL, isPrediction: true).CalculateAverage(context);
        int hits = CorranditeGreatswordAbility.GetAdditionalTargetsHits(DSL).CalculateAverage(context);
        var profile = CorranditeGreatswordAbility.GetAdditionalTargetsDamageProfileType(AbilitiesDatabase.GetConfig(TriggeredAbilityType));
        var sum = Fix64.Zero;
        foreach (var unit in CorranditeGreatswordAbility.GetSweepAdditionalTargets(DSL).SelectUniqueUnits(context))
        {
            var prediction = Query.GetMultiHitAttackPrediction(
                utilityCase.Caster, unit, utilityCase.CasterPosition, utilityCase.AbilityType, damage, profile, hits);
            sum += CalculateUtilityFromDamageEvent(new ProbableDamageEvent(unit, prediction), utilityCase.Caster, utilityCase.CasterPosition);
        }
        return sum;
    }
}

/// <summary>Looks for a tile out of the enemies' reach, yet as near to them as it can be.</summary>
public sealed class EarlyWarningOverridePlaybook() : Playbook<EarlyWarningOverrideAbility>(ActiveAbilityType.EarlyWarningOverride)
{
    /// <summary>
    /// With two enemies 3 and 6 tiles away and the tile out of reach of both, the score is 2 * 50 -
    /// 30 - 60 = 10. If one of them can reach the tile, it drops to -40.
    /// </summary>
    private const int MaxDistance = 8, OutOfReachUtility = 50, CostPerTile = 10;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The same for all targets.
        var score = new Lazy<Fix64?>(() => casterPosition.MainTile is { } tile ? Score(caster, tile) : null);
        // The score depends on the position and not on the target, so Lazy computes it at most
        // once, and not at all if no target asks for it. A position without a main tile scores
        // null.
        return ScoreTargets(caster, casterPosition, _ => score.Value);
    }

    private Fix64? Score(IEntity caster, IEntity tile)
    {
        // Measured from where the caster stands now, not from the tile being scored. Without an
        // enemy, or with the nearest more than 8 tiles away, the ability is not offered.
        if (Query.GetNearestEnemy(caster) is not { } nearest || Query.GetDistance(nearest.GetMainTile(State), caster.GetMainTile(State)) > MaxDistance) return null;
        Fix64 score = 0;
        foreach (var enemy in Query.GetAllAliveUnits())
        {
            if (!enemy.IsEnemy(caster, State)) continue;
            if (!Query.IsTileInRangeOfAnyAbility(enemy, tile)) score += OutOfReachUtility;
            int distance = Query.GetDistance(tile, enemy);
            // A distance of int.MaxValue is left out, since multiplying it by the cost would
            // overflow.
            if (distance != int.MaxValue) score -= CostPerTile * distance;
        }
        return score;
    }
}

/// <summary>Goes where it can attack from.</summary>
public sealed class ExemplarOfTheMesharoPlaybook() : Playbook<ExemplarOfTheMesharoAbility>(ActiveAbilityType.ExemplarOfTheMesharo)
{
    /// <summary>
    /// The target is the tile to go to. It scores 1 if a normal attack would have an eligible
    /// target from there, and null otherwise, which drops the tile.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetEligibleTargetsForNormalAttack(caster, new UnitPosition(context.Target)).Count > 0 ? 1 : (Fix64?)null, minUtility: 1);
}

/// <summary>Fires from far away and from good tiles.</summary>
public sealed class FireAndRepositionPlaybook() : Playbook<FireAndRepositionAbility>(ActiveAbilityType.FireAndReposition)
{
    private const int UtilityPerTile = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Taken once outside the lambda, because it depends on the position and not on the target.
        int distance = GetAverageDistance(casterPosition.MainTile, DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits());
        // The cast comes before the division, so the base is 1.5 and not 1. An average distance of
        // 4 adds 80, and the attack utility of the pair of caster tile and target comes on top.
        return ScoreTargets(
            caster, casterPosition,
            context => (Fix64)3 / 2 + UtilityPerTile * distance
                + TileUtility.EvaluateAttack(UtilityAttackCase.Base(caster, context.CasterTile, context.Target, ActiveAbilityType.None)),
            minUtility: 1);
    }
}

public sealed class ArmouredMight_MovePlaybook() : Playbook<ArmouredMight_MoveAbility>(ActiveAbilityType.ArmouredMight_Move)
{
    /// <summary>
    /// A flat 1 for all targets, equal to the minimum, so the playbook has no preference among
    /// them.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1, fromWholePosition: true);
}

/// <summary>Digs in when there is nobody to attack, as far away as it gets.</summary>
public sealed class BurrowersPlaybook() : Playbook<BurrowersAbility>(ActiveAbilityType.Burrowers)
{
    private static readonly Fix64 _utilityFluctuation = 1;

    /// <summary>
    /// Judged for the unit before any position is looked at: one enemy that a normal attack could
    /// damage rules the ability out.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit);
    protected override bool CanBeUsedInTemporaryTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Fix64 distance = Query.GetDistance(caster.GetMainTile(State), casterPosition.MainTile);
        // Adds up to 1 either way so that equally distant positions do not always rank alike:
        // distance 3 gives about 2 to 4. Distance 0 stays exactly 0, so chance cannot lift staying
        // in place.
        return GenerateBucket(casterPosition, caster, distance < 1 ? distance : distance + Random.Next(-_utilityFluctuation, _utilityFluctuation));
    }
}

/// <summary>Also from below the ground, where it has no tile.</summary>
public sealed class BurrowersPlaybook_Appear() : Playbook<BurrowersAbility_Appear>(ActiveAbilityType.Burrowers_Appear)
{
    /// <summary>
    /// Lets the playbook be evaluated for a caster without a tile; EvaluateInternal keeps to this
    /// by not reading the main tile.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}

/// <summary>Vanishes when there is nobody to attack.</summary>
public sealed class FearOfTheUnseenPlaybook() : Playbook<FearOfTheUnseenAbility>(ActiveAbilityType.FearOfTheUnseen)
{
    /// <summary>
    /// An empty bucket when an enemy could be damaged, otherwise a fixed 10. The position has no
    /// influence on the score.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        EnemyCouldBeDamagedWithNormalAttack(caster) ? new() : GenerateBucket(casterPosition, caster, 10, minUtility: 1);
}

/// <summary>Out of a melee in which friends or several enemies are.</summary>
public sealed class FightingRetreatPlaybook() : Playbook<FightingRetreatAbility>(ActiveAbilityType.FightingRetreat)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count;
        // Friends count only beside an enemy. The caster is taken out because, when a neighbouring
        // tile is evaluated, it still stands on its old one and would be found as its own friend.
        int friends = enemies == 0 ? 0 : Query.GetAdjacentFriends(casterPosition.MainTile, caster).Count(friend => !friend.Equals(caster));
        // One enemy alone gives 1 and stays under the minimum of 2. Two enemies, or one enemy and
        // one friend, reach it; three friends without an enemy give 0.
        return GenerateBucket(casterPosition, caster, enemies + friends, minUtility: 2);
    }
}

/// <summary>Once a turn: protects when it has somebody to attack and can bring no more help, and conquers again when it has not.</summary>
public sealed class PraxillaImperativesPlaybook() : Playbook<PraxillaImperativesAbility>(ActiveAbilityType.PraxillaImperatives)
{
    /// <summary>
    /// Zero after the first use in a turn keeps the caster from switching back and forth.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.HasUsedAbilityThisTurn(ActiveAbilityType, State) ? Fix64.Zero : Fix64.One;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ShouldSwitch(caster) ? GenerateBucket(casterPosition, caster, 100, minUtility: 1) : new();

    /// <summary>
    /// With an eligible target where the caster stands now, it switches if no adjacent tile is free
    /// or the summon cap of ControlEdict is reached. Without one, it switches only while it has the
    /// ConquerorImperative effect, active or not.
    /// </summary>
    private bool ShouldSwitch(IEntity caster) => GetEligibleTargetsForNormalAttack(caster, caster.GetUnitPosition(State)).Count > 0
        ? Query.GetFreeAdjacentTiles(caster).Count == 0 || Query.ReachedSummonCap(caster, TriggeredAbilityType.ControlEdict)
        : caster.HasEffect(State, EffectType.ConquerorImperative, onlyActive: false);
}

/// <summary>
/// Changes places with a friend, or goes where nobody is, to get at enemies. Best if both have somebody to attack afterwards. Who can shoot lets a
/// friend in at them instead, and is where that friend was.
/// </summary>
public sealed class TheQuickeningPlaybook() : Playbook<TheQuickeningAbility>(ActiveAbilityType.TheQuickening)
{
    private static readonly Fix64 _minUtility = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The bonus needs a position other than the current tile. It is the same for all targets,
        // so it is settled before the scoring.
        bool furyAfterMove = caster.HasTriggeredAbility(TriggeredAbilityType.FuryOfTheAncients) && !Equals(caster.GetMainTile(State), casterPosition.MainTile);
        return ScoreTargets(caster, casterPosition, Score, _minUtility);

        // Starts at 1 and adds 1 each for a friend on the tile, for a friend of the same faction,
        // for a friend who then has an enemy beside it, and for furyAfterMove. A friend who meets
        // all of this gives 5, an empty tile 1 or 2.
        Fix64? Score(AbilityEntities context)
        {
            var occupant = context.Target.GetUnit(State);
            var (getsAtEnemies, canShoot) = (GetNumAttackTargetsInPosition(caster, context.Target) > 0, caster.HasRangedWeapon());
            // A caster without a ranged weapon needs an enemy beside the new tile, and one with a
            // ranged weapon must have none there. The other two combinations are dropped.
            if (getsAtEnemies == canShoot) return null;
            // The shooter moves only in exchange for a friend who finds an enemy beside the tile
            // that the caster leaves.
            if (canShoot && (occupant?.IsFriend(caster, State) != true || GetNumAttackTargetsInPosition(occupant, casterPosition.MainTile) == 0)) return null;
            var score = _minUtility;
            // The caster itself may be the occupant, and must not earn the bonus for a friend.
            if (occupant != null && !occupant.Equals(caster) && occupant.IsFriend(caster, State))
            {
                score += 1;
                if (occupant.GetFaction() == caster.GetFaction()) score += 1;
                if (GetNumAttackTargetsInPosition(occupant, casterPosition.MainTile) > 0) score += 1;
            }
            return furyAfterMove ? score + 1 : score;
        }
    }

    private int GetNumAttackTargetsInPosition(IEntity unit, IEntity? tile) => Query.GetAdjacentEnemies(tile, unit).Count;
}

/// <summary>Displaces whom it costs most, or else does what the ability has besides.</summary>
public abstract class ADisplacingPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// Sealed, so subclasses vary the search through GenerateStrategy2Action and
    /// GetDisplacementTiles and not by replacing it.
    /// </summary>
    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithMultipleStrategies([new(GenerateStrategy1Action, 2), new(GenerateStrategy2Action, 1)], caster, casterPosition);

    /// <summary>
    /// Scores the action with the difference in tile utility that the displacement makes. Null
    /// means that nobody was found to displace from this tile.
    /// </summary>
    private BucketAction<UnitAction>? GenerateStrategy1Action(IEntity caster, IEntity tile) =>
        GetTargetWithBiggestUtilityDiffOnDisplace(caster, tile, GetDisplacementTiles) is { } displaced
            ? GenerateAction(tile, displaced.Target, displaced.TileUtilityDiff)
            : null;

    protected abstract BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile);

    /// <summary>Where the target may end when the caster acts from that tile; pushed away unless the ability does otherwise.</summary>
    protected virtual List<IEntity> GetDisplacementTiles(IEntity casterTile, IEntity target) => GetPushableTiles(casterTile, target);
}

/// <summary>Pushes whom it costs most, or takes the place of a target that stands better than the caster could.</summary>
public abstract class APushingChargePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : ADisplacingPlaybook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>The same for all positions of one search.</summary>
    private Fix64? _highestTileUtility;

    /// <summary>
    /// The cached value carries no caster with it, so it must be cleared before another unit is
    /// evaluated or the board changes.
    /// </summary>
    public override void ResetCaches() => _highestTileUtility = null;

    /// <summary>
    /// The charge ends on the target's tile, so it is offered only if that tile is worth at least
    /// as much as the best one the caster could simply walk to.
    /// </summary>
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile) =>
        GetPushableTargetOnHighestUtilityTile(caster, tile) is { } best && best.TileUtility >= GetHighestTileUtilityUnitCanMoveTo(caster)
            ? GenerateAction(tile, best.Target, best.TileUtility)
            : null;

    private Fix64 GetHighestTileUtilityUnitCanMoveTo(IEntity caster)
    {
        if (_highestTileUtility is { } known) return known;
        // Starting at zero sets a floor: if all movable tiles have negative utility, the target's
        // tile must still reach 0.
        var highest = Fix64.Zero;
        foreach (var tile in Query.GetMovableTilesFor(caster)) highest = Fix64.Max(highest, GetTileUtility(caster, tile));
        _highestTileUtility = highest;
        return highest;
    }

    /// <summary>
    /// Goes through the valid targets from this tile and keeps the best. On a tie the first one
    /// found stays, since only a greater utility replaces it.
    /// </summary>
    private TargetWithTileUtility? GetPushableTargetOnHighestUtilityTile(IEntity caster, IEntity tile)
    {
        TargetWithTileUtility? best = null;
        foreach (var target in Query.GetValidTargets(caster, tile, ActiveAbilityType).AllTargets)
            if (GetTargetIfWillPush(caster, tile, target) is { } pushed && (best == null || pushed.TileUtility > best.Value.TileUtility)) best = pushed;
        return best;
    }

    /// <summary>
    /// A target with no tile to be pushed to is dropped, because its place would not become free.
    /// </summary>
    private TargetWithTileUtility? GetTargetIfWillPush(IEntity caster, IEntity tile, IEntity target) =>
        GetPushableTiles(tile, target).Count == 0 ? null : new(target, GetTileUtility(caster, target.GetMainTile(State)!));

    private Fix64 GetTileUtility(IEntity caster, IEntity tile) => TileUtility.EvaluateAttack(UtilityAttackCase.Base(caster, tile, tile, ActiveAbilityType));
}

/// <summary>
/// Takes both strategies from APushingChargePlaybook and supplies only the ability and its type.
/// </summary>
public sealed class ThunderousAssaultPlaybook() : APushingChargePlaybook<ThunderousAssaultAbility>(ActiveAbilityType.ThunderousAssault);

/// <summary>Digs towards enemies when there is nobody to attack.</summary>
public sealed class TunnelingHorrorPlaybook() : Playbook<TunnelingHorrorAbility>(ActiveAbilityType.TunnelingHorror)
{
    private static readonly Fix64 _adjacentEnemy = 20;

    public override bool ShouldEvaluate(IEntity unit) => !EnemyCouldBeDamagedWithNormalAttack(unit);
    protected override bool CanBeUsedInTemporaryTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The selector is built once and evaluated with each target's context, so it counts
        // enemies around the tile where the caster would come up.
        var neighbours = DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);
        // The base of 1.5 keeps a tile without enemies above the minimum of 1. Two adjacent
        // enemies give 41.5.
        return ScoreTargets(
            caster, casterPosition, context => (Fix64)3 / 2 + _adjacentEnemy * neighbours.SelectUniqueUnits(context).Count, minUtility: 1);
    }
}

/// <summary>As soon as a tile waits for it.</summary>
public sealed class TunnelingHorror_AppearPlaybook() : Playbook<TunnelingHorror_AppearAbility>(ActiveAbilityType.TunnelingHorror_Appear)
{
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// Needs a tile with the pending summon effect that is bound to this very unit; one left by
    /// another unit does not count.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        State.GetAllTiles().Exists(tile => tile.HasBondEffect(State, EffectType.TunnelingHorror_PendingSummon, unit));

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => GenerateBucket(casterPosition, caster, 1);
}

/// <summary>Rather after a move.</summary>
public sealed class ShroudPsalmPlaybook() : Playbook<ShroudPsalmAbility>(ActiveAbilityType.ShroudPsalm)
{
    /// <summary>
    /// Halves the chance of use, whatever the position scores.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Moving first doubles the score from 1 to 2. Staying still reaches the minimum, so the
        // ability remains possible without a move.
        Fix64 utility = casterPosition != caster.GetUnitPosition(State) ? 2 : 1;
        return ScoreTargets(caster, casterPosition, _ => utility, minUtility: 1, fromWholePosition: true);
    }
}

/// <summary>Rather after a move.</summary>
public sealed class InvocationOfMachineVengeancePlaybook()
    : Playbook<InvocationOfMachineVengeanceAbility>(ActiveAbilityType.InvocationOfMachineVengeance)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // A changed position gives 2 and the current one 1, for all targets alike. Both reach the
        // minimum.
        Fix64 utility = casterPosition != caster.GetUnitPosition(State) ? 2 : 1;
        return ScoreTargets(caster, casterPosition, _ => utility, minUtility: 1, fromWholePosition: true);
    }
}
