/*
 * Rates abilities whose worth depends on whom or which tile they are used on. Most playbooks hand
 * ScoreTargets a function that scores one target from its context; a null score rejects the
 * target, and a minimum utility drops weak ones. Others build their bucket by hand or fill in the
 * steps of a shared base class for displacing, charging or restoring. ShouldEvaluate, where
 * overridden, is a gate for the unit as a whole, often with a roll, so that normal attacks get
 * their turn too. The TongueStrike playbook keeps a cache that must be reset between searches.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the earlier roster that depend on whom they are used on.

/// <summary>Jumps from one to the next.</summary>
public sealed class ChainLightningPlaybook() : Playbook<ChainLightningAbility>(ActiveAbilityType.ChainLightning)
{
    /// <summary>
    /// Only the target is handed to the query, so onlyFriends can refer to nobody but the target's
    /// own side. Chains shorter than 2 are not worth the ability.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

public sealed class CursedArrowPlaybook() : Playbook<CursedArrowAbility>(ActiveAbilityType.CursedArrow)
{
    /// <summary>
    /// A target with nobody suitable beside it counts 0 and falls below the minimum of 1.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.AdjacentEnemiesOfUnit(DSL.Target).Count(context), minUtility: 1);
}

/// <summary>Along the longest line of enemies.</summary>
public sealed class DarkDragonPlaybook() : Playbook<DarkDragonAbility>(ActiveAbilityType.DarkDragon)
{
    private static readonly Fix64 _minAmountOfUnitsInALine = 3, _minAmountOfUnitsInALineIfOnly2Enemies = 2;

    /// <summary>
    /// The minimum depends on the living enemies, not on the target: with 3 or more on the board a
    /// line of 3 is needed, with fewer a line of 2 is enough.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.FindLongestChainOfEnemies(caster, context.Target).Count,
        DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits().Count < 3
            ? _minAmountOfUnitsInALineIfOnly2Enemies
            : _minAmountOfUnitsInALine);
}

/// <summary>For abilities that are best used on the strongest attacker.</summary>
public abstract class AStrongestAttackerPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// The score is the target's current attack, with no minimum, so even a target with 0 attack is
    /// not rejected here. Subclasses can only restrict when the ability is considered.
    /// </summary>
    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current));
}

public sealed class DuelPlaybook() : AStrongestAttackerPlaybook<DuelAbility>(ActiveAbilityType.Duel)
{
    /// <summary>
    /// A normal attack that might kill removes the threat altogether, so the ability is not even
    /// considered then.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit);
}

public sealed class ProvokingSnapPlaybook() : AStrongestAttackerPlaybook<ProvokingSnapAbility>(ActiveAbilityType.ProvokingSnap)
{
    /// <summary>
    /// The kill check comes first, so the 75 percent roll is made only when no normal attack might
    /// kill.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit) && Random.NextBool(75);
}

public sealed class GlimbrassCagePlaybook() : AStrongestAttackerPlaybook<GlimbrassCageAbility>(ActiveAbilityType.GlimbrassCage)
{
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(75);
}

/// <summary>Any ranged target before all others.</summary>
public sealed class UnleashGrindomatPlaybook() : Playbook<UnleashGrindomatAbility>(ActiveAbilityType.UnleashGrindomat)
{
    /// <summary>
    /// Large enough to lift a ranged target above any ordinary attack value, so attack only decides
    /// within each of the two groups.
    /// </summary>
    private static readonly Fix64 _rangedUtility = (1 << 30) - 1;

    /// <summary>
    /// With 20 attack, a ranged target scores 1 + 20 + 1073741823 and any other 21. The leading 1
    /// keeps the score above zero for targets without attack.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        static context => (Fix64)1 + context.Target.GetStat(StatType.Attack, StatPart.Current) + (context.Target.HasTrait(UnitTrait.Ranged) ? _rangedUtility : 0));
}

/// <summary>Where there is room for its catch, and more enemies than friends.</summary>
public sealed class EmptyTheNetPlaybook() : Playbook<EmptyTheNetAbility>(ActiveAbilityType.EmptyTheNet)
{
    private static readonly Fix64 _minUtility = 1;

    /// <summary>
    /// Room and the surplus of enemies are added up, so one can make up for the other: 2 free
    /// tiles, 1 enemy and 2 friends give 2 + 1 - 2 = 1, which still reaches the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Ability.TilesToSpawnOwn().Count(context)
            + DSL.Enemies(DSL.Caster, Ability.DamageTargets()).Count(context) - DSL.Friends(DSL.Caster, Ability.DamageTargets()).Count(context),
        _minUtility);
}

/// <summary>The healthiest target that a friend beside it can attack.</summary>
public sealed class EnemyOfTheCrownPlaybook() : Playbook<EnemyOfTheCrownAbility>(ActiveAbilityType.EnemyOfTheCrown)
{
    /// <summary>
    /// Without a friend able to attack the target the score is null, not 0, so the target is left
    /// out instead of merely ranking last.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.AbleFriends().Count(context) > 0 ? context.Target.GetStat(StatType.Health, StatPart.Current) : (Fix64?)null);
}

/// <summary>On the tile nearest to an enemy.</summary>
public sealed class FireSpitterPlaybook() : Playbook<FireSpitterAbility>(ActiveAbilityType.FireSpitter)
{
    /// <summary>
    /// Turns a distance into a score where nearer is better: 3 steps from the closest enemy give
    /// 17.
    /// </summary>
    private const int MaxUtility = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Collected once for all target tiles. The check for an empty list is needed because Min
        // throws on an empty sequence.
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        return enemies.Count == 0
            ? new()
            : ScoreTargets(caster, casterPosition, context => MaxUtility - enemies.Min(enemy => Query.GetDistance(context.Target, enemy)));
    }
}

/// <summary>Likes enemies behind the target, one directly behind it above all.</summary>
public sealed class FrostSpikesPlaybook() : Playbook<FrostSpikesAbility>(ActiveAbilityType.FrostSpikes)
{
    /// <summary>
    /// One enemy directly behind gives 10 + 40 = 50, more than four further back with 40; five
    /// further back draw level with it.
    /// </summary>
    private const int UtilityPerEnemyBehind = 10, EnemyDirectlyBehindUtility = 40;

    /// <summary>
    /// A target with nobody behind it gets null and is left out. The pattern tests the count and
    /// names it in one step, so the line behind the target is searched only once for it.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetEnemiesBehind(caster, context.CasterTile!, context.Target).Count is > 0 and var behind
            ? behind * UtilityPerEnemyBehind + (GetEnemyDirectlyBehind(caster, context.CasterTile, context.Target) != null ? EnemyDirectlyBehindUtility : 0)
            : (Fix64?)null);
}

/// <summary>Useful in the dark, or against few.</summary>
public sealed class CallToDarknessPlaybook() : Playbook<CallToDarknessAbility>(ActiveAbilityType.CallToDarkness)
{
    private const int MinAmountOfTilesInDarkness = 2, MaxAmountOfEnemies = 3;

    /// <summary>
    /// Either condition is enough: two dark tiles anywhere on the board, or no more than 3 living
    /// enemies.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.Darkness]).Count() >= MinAmountOfTilesInDarkness
        || DSL.Enemies(DSL.Entity(unit), DSL.AllAliveUnits()).SelectUniqueUnits().Count <= MaxAmountOfEnemies;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The average damage is the same for all targets and is therefore taken once, outside the
        // scoring function.
        int damage = Ability.Damage(abilityState).CalculateAverage();
        // Each target is scored by the predicted result of the blow from this position.
        return ScoreTargets(
            caster, casterPosition,
            context => CalculateUtilityFromDamageEvent(
                new ProbableDamageEvent(context.Target, Query.GetAttackPrediction(caster, context.Target, casterPosition, ActiveAbilityType, damage)),
                caster, new UnitPosition(context.CasterTile)));
    }
}

/// <summary>Pushes several enemies at once, or one to where it stands worse.</summary>
public sealed class CobraPushPlaybook() : Playbook<CobraPushAbility>(ActiveAbilityType.CobraPush)
{
    /// <summary>
    /// Makes the number of pushes count far more than the quality of the tiles, as long as the tile
    /// values stay well below it.
    /// </summary>
    private static readonly Fix64 _cobraSpawnUtility = 100000;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, Score);

    /// <summary>
    /// Looks at each enemy tile around the target, finds where its unit would land, and adds up how
    /// much better or worse it would stand there. Two pushes with a gain of 30 score 199970; one
    /// push with a gain of -30 scores 100030.
    /// </summary>
    private Fix64? Score(AbilityEntities context)
    {
        int pushed = 0;
        var gain = Fix64.Zero;
        foreach (var tile in Ability.GetEnemyTiles(DSL.Target).SelectTiles(context))
        {
            // No landing tile means that nothing is pushed from here; the remaining tiles are
            // still looked at.
            if (Ability.GetPushTargetTile(DSL.Entity(tile), DSL.Target).SelectTile(context) is not { } destination) continue;
            // The landing tile must be able to take a unit, or at most hold one that can be
            // stepped on.
            if (!destination.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) continue;
            // Tiles that hold no unit, or one that cannot be displaced, do not count, and neither
            // does a landing tile that is not next to where the unit stands.
            if (tile.GetUnit(State) is not { } unit || !unit.IsDisplaceable() || !Query.AreEntitiesAdjacent(tile, destination)) continue;
            // Seen from the pushed unit: a negative gain means that it ends up worse, which is
            // what the caster wants and why the gain is subtracted in the score.
            gain += GetValue(unit, destination) - GetValue(unit, tile);
            pushed++;
        }
        // Two or more pushes count even if the units end up better off. A single one must make its
        // unit's place worse, and no push at all gives null.
        return pushed >= 2 || pushed == 1 && gain < Fix64.Zero ? pushed * _cobraSpawnUtility - gain : null;
    }

    /// <summary>
    /// Rates the tile as a plain movement of the pushed unit, with no further details given.
    /// </summary>
    private Fix64 GetValue(IEntity unit, IEntity tile) => TileUtility.EvaluateMovement(new UtilityMovementCase(unit, tile, null, null, null));
}

/// <summary>Tosses the target to the worst tile on the way around the caster.</summary>
public sealed class CrushingTossPlaybook() : Playbook<CrushingTossAbility>(ActiveAbilityType.CrushingToss)
{
    /// <summary>
    /// Composed on first use and then kept for the life of the playbook. It judges the tile itself
    /// together with the quick slashes that adjacency may bring.
    /// </summary>
    private IUtility PlaceUtility => field ??= new ComposedUtility(TileUtility, GetUtility(UtilityType.AdjacentQuickSlash));

    /// <summary>
    /// The damage amount is worked out while scoring each target; Score takes it as given and adds
    /// the choice of the landing tile.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Score(context, casterPosition, Ability.DamageAmount(abilityState)));

    /// <summary>
    /// Finds the lowest-rated landing tile and subtracts its value from the worth of the blow. If
    /// the target's tile is worth 10 and the way leads over tiles worth 12, 4 and 7, the result is
    /// the blow minus 4.
    /// </summary>
    private Fix64? Score(AbilityEntities context, UnitPosition casterPosition, int damage)
    {
        var (caster, target) = (context.Caster, context.Target);
        // Starts from where the target stands now, so only a tile that is strictly worse for it
        // can be chosen.
        var lowest = GetValue(target.GetMainTile(State)!);
        bool isFound = false;
        // The shape runs around the caster, starting from its tile, so both the candidate position
        // and the target decide which tiles are tried.
        foreach (var tile in Query.GetTilesFromPath(GetShapeDefinition(context.CasterTile!, target)))
        {
            // Skips tiles occupied by anybody but the caster, whose present tile may be free again
            // once it has moved. The occupancy test comes first, so blocked tiles are not rated.
            if (!tile.IsEmpty() && !Equals(tile.GetUnit(State), caster) || GetValue(tile) is var value && value >= lowest) continue;
            lowest = value;
            isFound = true;
        }
        // Without a worse tile the toss would gain nothing by moving the target, so the target is
        // rejected whatever the damage.
        if (!isFound) return null;
        var blow = new ProbableDamageEvent(target, Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, damage));
        // A lower place value gives a higher score, and a negative one adds to the worth of the
        // blow.
        return CalculateUtilityFromDamageEvent(blow, caster, new UnitPosition(context.CasterTile)) - lowest;

        // Caster, target and ability stay the same for all tiles, so two values differ only by the
        // tile.
        Fix64 GetValue(IEntity tile) => PlaceUtility.EvaluateAttack(UtilityAttackCase.Base(caster, tile, target, ActiveAbilityType));
    }

    /// <summary>
    /// The orientation is the vector between the target and the caster tile, so the ability's list
    /// of directions turns with the side from which the target is attacked. The start tile itself
    /// is not a landing place.
    /// </summary>
    private PathDefinition GetShapeDefinition(IEntity casterTile, IEntity target) => new()
    {
        StartTile = casterTile,
        StartOrientation = Query.GetVector(target, casterTile),
        Nodes = Ability.TargetingShapeDirections,
        IncludeStartTile = false,
    };
}

/// <summary>Pulls whom it costs most. With nobody in reach to attack, it pulls anybody.</summary>
public abstract class APullPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : ADisplacingPlaybook<TAbility>(activeAbilityType) where TAbility : class
{
    /// <summary>
    /// The fallback applies only when the caster could not hurt anybody with a normal attack. It
    /// takes the first eligible target as listed and gives it a utility of zero, so it makes no
    /// claim to be a good choice.
    /// </summary>
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile) =>
        !EnemyCouldBeDamagedWithNormalAttack(caster) && GetEligibleTargetsEntities(caster, tile) is [var first, ..]
            ? GenerateAction(tile, first, Fix64.Zero)
            : null;

    /// <summary>
    /// Only pull tiles that are empty or can be stepped on are offered as places for the target to
    /// end up.
    /// </summary>
    protected override List<IEntity> GetDisplacementTiles(IEntity casterTile, IEntity target) =>
        GetEmptyOrSteppableTiles(Query.GetPullTiles(casterTile, target));
}

public sealed class GetOverHerePlaybook() : APullPlaybook<GetOverHereAbility>(ActiveAbilityType.GetOverHere);

public sealed class RopeHookPlaybook() : APullPlaybook<RopeHookAbility>(ActiveAbilityType.RopeHook);

public sealed class NobleChargePlaybook() : APushingChargePlaybook<NobleChargeAbility>(ActiveAbilityType.NobleCharge);

/// <summary>Pushes whom it costs most, or hits one with an enemy directly behind.</summary>
public sealed class HolyBoltPlaybook() : ADisplacingPlaybook<HolyBoltAbility>(ActiveAbilityType.HolyBolt)
{
    /// <summary>
    /// Returns at the first eligible target with an enemy directly behind it. The target's health
    /// becomes the action's utility but does not decide which target is taken from the list.
    /// </summary>
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile)
    {
        foreach (var target in GetEligibleTargetsEntities(caster, tile))
            if (GetEnemyDirectlyBehind(caster, tile, target) != null) return GenerateAction(tile, target, target.GetStat(StatType.Health, StatPart.Current));
        return null;
    }
}

public sealed class TournamentChargePlaybook() : ALineChargePlaybook<TournamentChargeAbility>(ActiveAbilityType.TournamentCharge);

public sealed class RejuvenationPlaybook() : ARestoresAbilityPlaybook<RejuvenationAbility>(ActiveAbilityType.Rejuvenation);

/// <summary>Needs two enemies on its way.</summary>
public sealed class Kaln_StoopingFalconPlaybook() : Playbook<Kaln_StoopingFalconAbility>(ActiveAbilityType.Kaln_StoopingFalcon)
{
    /// <summary>
    /// One is subtracted for the first target, so two units on the way give 1 and just reach the
    /// minimum, while a single one gives 0.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargetUnitsSelector().Count(context) - 1, minUtility: 1);
}

public sealed class WebSprayPlaybook() : Playbook<WebSprayAbility>(ActiveAbilityType.WebSpray)
{
    /// <summary>
    /// Counts enemies in the sprayed area for each target; a spray that would catch only one is
    /// dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetEnemiesSelector().Count(context), minUtility: 2);
}

/// <summary>Stays with its machines.</summary>
public sealed class MechRepairPlaybook() : Playbook<MechRepairAbility>(ActiveAbilityType.MechRepair)
{
    /// <summary>
    /// Restricts movement around the friendly machines. The anchors are their main tiles, looked up
    /// anew on each call because machines move and die.
    /// </summary>
    public override void FilterMovementTiles(IEntity unit, ref List<UnitPosition> allMovementTiles)
    {
        var machines = DSL.Friends(DSL.Entity(unit), DSL.UnitsWithId(DSL.AllAliveUnits(), Ability.MechSuitUnitId())).SelectUniqueUnits();
        MovementFilters.NarrowToAnchors(unit, machines.ConvertAll(machine => machine.GetMainTile(State)!), ref allMovementTiles, Query, Pathfinders);
    }

    /// <summary>
    /// Replaces the base check altogether, so no target is ruled out by it.
    /// </summary>
    protected override bool ShouldEvaluateTarget(IEntity target) => true;

    /// <summary>
    /// All targets score the same; the preference lies in the movement filter above and not in the
    /// score.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1);
}

/// <summary>Anybody who can still get away.</summary>
public sealed class PinDownPlaybook() : Playbook<PinDownAbility>(ActiveAbilityType.PinDown)
{
    /// <summary>
    /// Leaves out targets on which blocking movement would be wasted: impervious ones, those
    /// without movement, and those that already carry the effect. With onlyActive set to false, an
    /// effect that is present but not active counts as well.
    /// </summary>
    protected override bool ShouldEvaluateTarget(IEntity target) =>
        base.ShouldEvaluateTarget(target) && !target.HasTrait(UnitTrait.Impervious) && target.GetStat(StatType.Movement, StatPart.Current) != 0
        && !target.HasEffect(State, EffectType.PinDown_BlockMovement, onlyActive: false);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1);
}

/// <summary>When it has lost much health, and has room.</summary>
public sealed class SplitInTwoPlaybook() : Playbook<SplitInTwoAbility>(ActiveAbilityType.SplitInTwo)
{
    private static readonly Fix64 _maxHealth = (Fix64)6 / 10;

    /// <summary>
    /// The health share is a fraction of 1, so this passes at 60 percent or less.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => unit.GetComponent<HealthComponent>().RemainingPercentage() <= _maxHealth;

    /// <summary>
    /// Room is checked at the candidate position, not where the caster stands now; moving away from
    /// a crowd can make the ability usable.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        Ability.FreeAdjacentTiles().SelectTiles(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count == 0
            ? new()
            : ScoreTargets(caster, casterPosition, static _ => 1);
}

/// <summary>Near friends and far from enemies.</summary>
public sealed class SupplyDropPlaybook() : Playbook<SupplyDropAbility>(ActiveAbilityType.SupplyDrop)
{
    /// <summary>
    /// The more crates and the fewer targets for a normal attack, the likelier. With 2 crates and 3
    /// targets the chance is 2 / (1 + 2 + 3), a third; without targets it is 2 / 3, and it never
    /// reaches 1.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit)
    {
        // Against a lone enemy that a normal attack might kill, finishing it comes first.
        if (DSL.Enemies(DSL.Entity(unit), DSL.AllAliveUnits()).Count() < 2 && EnemyMightBeKilledWithNormalAttack(unit)) return false;
        // The ability reports only the additional crates, hence the 1 for the first.
        int crates = Ability.GetAmountToAdditionallySpawn().Calculate(new AbilityEntities(caster: unit, owner: unit)) + 1;
        return Random.NextBool((Fix64)crates / (1 + crates + GetAllNormalAttackTargets(unit).AllTargets.Count));
    }

    /// <summary>
    /// Both lists are collected once and used for all tiles. Being near friends weighs twice as
    /// much as being far from enemies: average distances of 6 to enemies and 2 to friends give 2,
    /// while 8 and 4 give 0.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        var friends = DSL.Friends(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits();
        return ScoreTargets(caster, casterPosition, context => GetAverageDistance(context.Target, enemies) - 2 * GetAverageDistance(context.Target, friends));
    }
}

/// <summary>Any target that has two enemies beside it.</summary>
public sealed class SwordStormPlaybook() : Playbook<SwordStormAbility>(ActiveAbilityType.SwordStorm)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Enemies are meant from the caster's side and adjacency from the target's. The unique
        // flag is set for units that touch the target with more than one tile.
        var neighbours = DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true));
        // A qualifying target gets a random score even if more than two enemies surround it; the
        // number beyond two brings no advantage.
        return ScoreTargets(caster, casterPosition, context => neighbours.SelectUniqueUnits(context).Count >= 2 ? Random.Next(0, 10) : (Fix64?)null);
    }
}

/// <summary>Beside the strongest attacker. The more room there, the likelier.</summary>
public sealed class ToadStoolPlaybook() : Playbook<ToadStoolAbility>(ActiveAbilityType.Toadstool)
{
    /// <summary>
    /// Divisor that turns the free tiles around the target into a chance.
    /// </summary>
    private const int Neighbours = 6;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        IEntity? strongest = null;
        // Starting at 0 with a strict comparison leaves out targets without attack, and the first
        // of several equally strong ones is kept.
        int highest = 0;
        foreach (var target in GetEligibleTargetsEntities(caster, casterPosition.MainTile))
            if (target.GetStat(StatType.Attack, StatPart.Current) is var attack && attack > highest) (strongest, highest) = (target, attack);
        // Reached when there is no eligible target or none of them has any attack.
        if (strongest == null) return new();
        // The free tiles are counted around the chosen target and not around the caster.
        int free = DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Entity(strongest))).Count();
        // With 3 free tiles the chance is 3 / 6, with none it is 0. The roll is made for each
        // position evaluated, so one position may refuse what another accepts.
        return Random.NextBool((Fix64)free / Neighbours) ? GenerateBucket(casterPosition, strongest, 1) : new();
    }
}

/// <summary>As near to the centre of the board as it can.</summary>
public sealed class TreeAncientPlaybook() : Playbook<TreeAncientAbility>(ActiveAbilityType.TreeAncient)
{
    /// <summary>
    /// Leaves about 7 in 10 evaluations to other actions before any tile is looked at.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Random.NextBool(30);

    /// <summary>
    /// Scores are zero or negative, with the centre itself at 0 as the best. A minimum utility of 0
    /// or more would rule out nearly the whole board.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => -Query.GetDistanceToBoardCenter(context.Target));
}

public sealed class RandomAttackPlaybook() : Playbook<RandomAttackAbility>(ActiveAbilityType.RandomAttack)
{
    /// <summary>
    /// Skips the usual check of targets, as the choice is left to chance alone.
    /// </summary>
    protected override bool ShouldEvaluateTarget(IEntity target) => true;

    /// <summary>
    /// Draws one unit from the eligible targets; if there are none, the selection yields null and
    /// the bucket stays empty.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        DSL.PickRandomly(DSL.Entities(GetEligibleTargetsEntities(caster, casterPosition.MainTile)), 1).SelectUnit() is { } target
            ? GenerateBucket(casterPosition, target, 1)
            : new();
}

// By what the blow would do

/// <summary>Kills whom it can, and otherwise hits the strongest attacker.</summary>
public sealed class MeteoritePlaybook() : Playbook<MeteoriteAbility>(ActiveAbilityType.Meteorite)
{
    /// <summary>
    /// Sorts the targets into two buckets by whether the predicted blow kills, scores both by the
    /// target's attack, and then joins them with a higher rank for the kills.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        Bucket<UnitAction> bucket = new(), kills = new(), others = new();
        foreach (var context in GetEligibleTargetsSelectable(caster, casterPosition.MainTile))
        {
            // A target without a unit on it has nothing to predict damage for and is passed over.
            if (context.Target.GetUnit(State) is not { } unit) continue;
            // Calculated inside the loop because the damage is given the context and may depend on
            // the target.
            int damage = Ability.Damage(abilityState).CalculateAverage(context);
            var prediction = Query.GetAttackPrediction(caster, unit, context.CasterTile, ActiveAbilityType, damage);
            (prediction.WillBeKill ? kills : others).AddAction(GenerateAction(casterPosition, context.Target, unit.GetStat(StatType.Attack, StatPart.Current)));
        }
        // The bucket numbers 1 and 2 keep a weak target that dies ahead of a strong one that
        // survives, which a single bucket sorted by attack would not.
        bucket.AddBucket(1, others);
        bucket.AddBucket(2, kills);
        return bucket;
    }
}

/// <summary>Stands on many enemies and few friends, and likes to make bleed who does not yet.</summary>
public sealed class NormalBossAttackPlaybook() : Playbook<NormalBossAttackAbility>(ActiveAbilityType.NormalBossAttack)
{
    /// <summary>
    /// Both are 100, so a target that does not bleed yet is worth as much as one more enemy under
    /// the boss.
    /// </summary>
    private const int UtilityPerUnit = 100, NotBleedingUtility = 100;

    /// <summary>
    /// The worth of the place is shared by all targets of a position, and the blow and the bleeding
    /// are added for each. Standing on 2 enemies and 1 friend gives 100, and a target not yet
    /// bleeding brings it to 200 before the damage counts.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var bucket = new Bucket<UnitAction>();
        var (unit, tiles) = (DSL.Entity(caster), DSL.Entities(casterPosition.Tiles ?? []));
        // May be negative when friends outnumber enemies; there is no minimum, so such a position
        // ranks low but stays possible.
        Fix64 place = UtilityPerUnit * (DSL.Enemies(unit, tiles).SelectUniqueUnits().Count - DSL.Friends(unit, tiles).SelectUniqueUnits().Count);
        // The context also carries all tiles of the position, so that a selector can start from
        // the whole area that the boss covers and not just from its main tile.
        var context = new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile, casterTiles: casterPosition.Tiles);
        foreach (var target in Ability.PossibleTargets().SelectUniqueUnits(context))
        {
            var utility = place + CalculateUtilityFromDamageEvent(
                new ProbableDamageEvent(target, Query.GetNormalAttackPrediction(caster, target, casterPosition.MainTile)), caster, casterPosition);
            // Checked on the target as it is now; the effect of this attack is not yet included.
            if (DSL.EntitiesWithEffects(DSL.Entity(target), [EffectType.Bleeding]).Count() == 0) utility += NotBleedingUtility;
            bucket.AddAction(GenerateAction(casterPosition, target, utility));
        }
        return bucket;
    }
}

/// <summary>Needs several targets, and one that may die.</summary>
public sealed class RapidShotPlaybook() : Playbook<RapidShotAbility>(ActiveAbilityType.RapidShot)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // With only one or two enemies left, two targets are enough, as three could not be found
        // among them.
        int needed = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).Count() <= 2 ? 2 : 3;
        if (GetEligibleTargetsEntities(caster, casterPosition.MainTile).Count < needed) return new();
        int damage = Ability.DamageAmount(abilityState).CalculateAverage();
        // A target that might die scores 0 and the others null, so all that remain rank equally. A
        // possible kill is enough here; it does not have to be certain.
        return ScoreTargets(
            caster, casterPosition,
            context => Query.GetAttackPrediction(caster, context.Target, context.CasterTile, ActiveAbilityType, damage).MightBeKill ? 0 : (Fix64?)null);
    }
}

/// <summary>The less health it has, the fewer enemies it needs around it.</summary>
public sealed class RockFormPlaybook() : Playbook<RockFormAbility>(ActiveAbilityType.RockForm)
{
    /// <summary>
    /// Rates a main target by the total average damage over all targets. With 3 targets that each
    /// take 4 as neighbours or 10 as the main one, the score is 12 - 4 + 10 = 18.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // This list is used both to judge the position and to sum up the damage, so the same units
        // are counted in each.
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        if (!IsValidCasterPosition(caster.GetComponent<HealthComponent>().RemainingPercentage(), targets.Count)) return new();
        int mainDamage = Ability.MainDamage(abilityState).CalculateAverage(), adjacentDamage = Ability.AdjacentDamage(abilityState).CalculateAverage();
        // Each is either the main target or one of the others.
        int sum = targets.Sum(target => Predict(target, adjacentDamage));
        return ScoreTargets(
            caster, casterPosition, context => sum - Predict(context.Target, adjacentDamage) + Predict(context.Target, mainDamage), minUtility: 1);

        // Uses the predicted total, so whatever the target does to reduce the damage is reflected
        // in the score.
        int Predict(IEntity target, int damage) =>
            Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage).TotalDamage.Avg;
    }

    /// <summary>
    /// The bounds belong to the lower step: at exactly 25 percent health no enemies are required,
    /// at 50 two, at 75 three, and above that four.
    /// </summary>
    private static bool IsValidCasterPosition(Fix64 currentHpPct, int numEnemiesHit) =>
        numEnemiesHit >= (currentHpPct <= (Fix64)25 / 100 ? 0 : currentHpPct <= (Fix64)50 / 100 ? 2 : currentHpPct <= (Fix64)75 / 100 ? 3 : 4);
}

/// <summary>Pulls in whom it can devour, for what that brings.</summary>
public sealed class TongueStrikePlaybook() : Playbook<TongueStrikeAbility>(ActiveAbilityType.TongueStrike)
{
    /// <summary>
    /// What is left of the target is weighed as it would be gained: 10 health, 4 armour and 5
    /// attack give 10 + 2 + 15 = 27.
    /// </summary>
    private static readonly Fix64 _healthValue = 1, _armorValue = Fix64.Half, _attackValue = 3;

    /// <summary>The same for all positions of one search.</summary>
    private List<UnitPosition>? _reachablePositions;

    /// <summary>
    /// Has to run before another unit or a changed board is evaluated. The cache does not remember
    /// for whom or when it was filled and would otherwise answer with old positions.
    /// </summary>
    public override void ResetCaches() => _reachablePositions = null;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The limits on what can be gained come from the devouring ability and not from the strike
        // itself, so both are needed for the score.
        var devouring = GetAbility_2<NomNomOnDevourAbility>(TriggeredAbilityType.NomNom)!;
        // A caster without a state for the devouring ability is treated as if it had a fresh one
        // made with 1.
        var devouringState = caster.GetAbilityState(TriggeredAbilityType.NomNom) ?? new AbilityState(1);
        return ScoreTargets(caster, casterPosition, Score);

        // Summons may be taken alive, others only if the average blow surely kills them. What
        // remains after the blow is then capped by the devouring limits.
        Fix64? Score(AbilityEntities context)
        {
            var target = context.Target;
            bool isSummon = target.HasTrait(UnitTrait.Summon);
            // A summon that the caster could simply walk up to is not worth a pull.
            if (isSummon && CanWalkTo(caster, target)) return null;
            int damage = Ability.Damage(abilityState).CalculateAverage(context);
            var prediction = Query.GetAttackPrediction(caster, target, context.CasterTile, ActiveAbilityType, damage);
            if (!isSummon && !prediction.WillBeKill) return null;
            // A summon with 12 health that loses 5 leaves 7; with a limit of 6 only 6 are counted.
            int health = Math.Min(target.GetStat(StatType.Health, StatPart.Current) - prediction.AccurateHealthDamage.Avg, devouring.MaxHp(devouringState));
            int armor = Math.Min(target.GetStat(StatType.Armor, StatPart.Current) - prediction.AccurateArmorDamage.Avg, devouring.MaxArmor(devouringState));
            // Attack is not reduced by the blow, so only the limit applies.
            int attack = Math.Min(target.GetStat(StatType.Attack, StatPart.Current), devouring.MaxAttack(devouringState));
            return health * _healthValue + armor * _armorValue + attack * _attackValue;
        }
    }

    /// <summary>
    /// Fills the cache on the first summon that is checked, so the search for positions is skipped
    /// when there are none. The current position is included, which covers a target already beside
    /// the caster.
    /// </summary>
    private bool CanWalkTo(IEntity caster, IEntity target) =>
        (_reachablePositions ??= Query.GetCurrentAndMovablePositionsFor(caster)).Exists(position => Query.AreEntitiesAdjacent(position.Tiles, target));
}

/// <summary>Swallows who is weak enough after the blow. The less certain that is, the rarer it tries.</summary>
public sealed class WormAttackPlaybook() : Playbook<WormAttackAbility>(ActiveAbilityType.WormAttack)
{
    /// <summary>
    /// Works in two steps: score whom the best blow would weaken enough, then roll on the chosen
    /// target to see whether the attempt is worth its risk.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The first value is a percentage of maximum health and the second an amount of damage;
        // they are compared only after GetRemainingPct has turned damage into a percentage.
        int swallowed = Ability.DevourHpPct(abilityState), damage = Ability.Dmg(abilityState);
        // Judges by the highest damage, so a target stays in as long as one outcome would do.
        // Summons pass at any health.
        var bucket = ScoreTargets(caster, casterPosition, context =>
        {
            var prediction = Predict(context.Target);
            return GetRemainingPct(context.Target, prediction.HealthDamage.Max) > swallowed && !context.Target.HasTrait(UnitTrait.Summon)
                ? null
                : CalculateUtilityFromDamageEvent(new ProbableDamageEvent(context.Target, prediction), caster, new UnitPosition(context.CasterTile));
        });
        // Without a chosen target there is nothing to roll for, and the bucket goes back as it is.
        if (bucket.ChooseAction()?.Content.Target is not { } chosen) return bucket;
        // The roll concerns the chosen target only, but a failure discards the whole bucket for
        // this position, including the other targets.
        return Random.NextBool(GetProbability(chosen, Predict(chosen).HealthDamage, swallowed)) ? bucket : new();

        // Used for scoring as well as for the roll, so both rest on the same prediction.
        DamagePredictionResult Predict(IEntity target) => Query.GetAttackPrediction(caster, target, casterPosition.MainTile, ActiveAbilityType, damage);
    }

    /// <summary>How many of the possible outcomes leave the target weak enough.</summary>
    private static Fix64 GetProbability(IEntity target, MinMaxDamage damage, int swallowed)
    {
        // Summons can be swallowed at any health, so the spread of damage does not matter.
        if (target.HasTrait(UnitTrait.Summon)) return Fix64.One;
        // The bounds cross over: the highest damage leaves the lowest percentage.
        int lowest = GetRemainingPct(target, damage.Max), highest = GetRemainingPct(target, damage.Min);
        // Counts whole percentages, both ends included, as equally likely. For 10 to 29 remaining
        // and a limit of 19, it is 10 of 20, a half. The added 1 also keeps the divisor above zero
        // when both ends are equal, and Max turns a limit below the range into 0.
        return (Fix64)Math.Max(Math.Min(highest, swallowed) - lowest + 1, 0) / (highest - lowest + 1);
    }

    /// <summary>
    /// The cast comes before the division, so 15 of 60 health gives 25 and not 0. Damage beyond the
    /// current health gives a negative percentage, which is simply under any limit.
    /// </summary>
    private static int GetRemainingPct(IEntity target, int damage) =>
        (int)((Fix64)(target.GetStat(StatType.Health, StatPart.Current) - damage) / target.GetStat(StatType.Health, StatPart.Maximum) * 100);
}

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class OlderTargetPlaybookRows : IPlaybookRows
{
    /// <summary>
    /// The ability type is spelled Toadstool and the class ToadStool, so the pair has to be named
    /// here. The factory makes a new playbook on each call.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations) => registrations.Add(ActiveAbilityType.Toadstool, static () => new ToadStoolPlaybook());
}
