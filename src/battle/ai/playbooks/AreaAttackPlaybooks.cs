/*
 * Scores area, chain and charge attacks for the battle AI, one playbook per ability.
 * ShouldEvaluate decides whether a unit or position is considered, GetUseProbability how readily
 * the ability is used, and EvaluateInternal turns a caster position into a bucket of scored
 * actions. Most playbooks hand ScoreTargets a function from target context to score, together with
 * a minimum; null marks a target to leave out. Where the function ignores its context, all targets
 * score alike and the number only compares positions. Abstract playbooks hold scoring that their
 * sealed subclasses share. No playbook here has mutable fields, so scores rest on the arguments,
 * the config and the battle state.
 */
using KalnCore;

namespace KalnBattle.AI;

// Attacks of the current roster that are scored by how many they reach.

/// <summary>Takes two turns, and fires on whoever comes first.</summary>
public sealed class AnnihilatorBeamPlaybook() : Playbook<AnnihilatorBeamAbility>(ActiveAbilityType.AnnihilatorBeam)
{
    /// <summary>
    /// A configured target count of zero leaves nothing to fire at, and a unit without two
    /// remaining turns could not finish the ability.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        Ability.Config.GetNumberConstant(AbilityConstantType.nrOfTargets) >= 1 && Query.HasMinimumRemainingTurns(unit, 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}

/// <summary>The more hits, the likelier; the more enemies stand around the caster, the better.</summary>
public sealed class BloodyFuryPlaybook() : Playbook<BloodyFuryAbility>(ActiveAbilityType.BloodyFury)
{
    private const int AdjacentEnemiesUtility = 10, ProbabilityPerHit = 20;

    /// <summary>
    /// An average of 3 hits gives 20 * 3 = 60 percent, and 5 hits reach 100. No target is chosen
    /// yet, so the context holds only the unit, as caster and as owner.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) =>
        (ProbabilityPerHit * Ability.GetNumTotalHits().CalculateAverage(new AbilityEntities(caster: unit, owner: unit))).Pct();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Counted around the main tile of the planned position, not around the tile where the
        // caster stands now.
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster.GetCurrentOwnerEntityId()).Count;
        // The 1 keeps the ability available with no enemy adjacent; two adjacent enemies give 1 +
        // 10 * 2 = 21.
        return ScoreTargets(caster, casterPosition, _ => 1 + AdjacentEnemiesUtility * enemies, minUtility: 1);
    }
}

/// <summary>The more enemies stand around the caster, the better.</summary>
public sealed class CordClawPlaybook() : Playbook<CordClawAbility>(ActiveAbilityType.CordClaw)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int enemies = Query.GetAdjacentEnemies(casterPosition.MainTile, caster).Count;
        // There is no base score, so a position without adjacent enemies yields 0 and misses the
        // minimum of 1.
        return ScoreTargets(caster, casterPosition, _ => enemies, minUtility: 1);
    }
}

/// <summary>Needs a chain of two enemies at least.</summary>
public sealed class DarkTalonStrikePlaybook() : Playbook<DarkTalonStrikeAbility>(ActiveAbilityType.DarkTalonStrike)
{
    /// <summary>
    /// Subtracting 1 turns the minimum of 1 into a chain of two: two enemies give 1, three give 2,
    /// and a chain of one gives 0.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.FindLongestChainOfEnemies(caster, context.Target).Count - 1, minUtility: 1);
}

/// <summary>From the second turn on, and from a distance.</summary>
public sealed class DeathScreamPlaybook() : Playbook<DeathScreamAbility>(ActiveAbilityType.DeathScream)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    /// <summary>
    /// A single adjacent enemy rules the position out, whatever the targets in reach from there
    /// would score.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) =>
        Query.GetAdjacentEnemies(position, unit).Count == 0;

    /// <summary>
    /// The 1 stands for the target itself, so a target with nobody beside it still passes; three
    /// adjacent units give 4.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.GetAdjacentTargets().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}

/// <summary>Counts all who stand near the area, closer ones more, friends as well as enemies.</summary>
public sealed class DutyEternalPlaybook() : Playbook<DutyEternalAbility>(ActiveAbilityType.DutyEternal)
{
    private const int PercentPerTurn = 33;

    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// The chance is 0.33 when the finished turns equal the initial cooldown, then 0.66, 0.99 and
    /// 1.32 in the turns after; one turn earlier it is 0. Casting before the division keeps the
    /// fraction, which integer division would cut off.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        int turnsReady = unit.GetBaseUnitComponent()!.FinishedTurns - Ability.Config.GetNumberConstant(AbilityConstantType.initialCooldownTurns);
        return (Fix64)(turnsReady * PercentPerTurn + PercentPerTurn) / 100;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            // Starting at 1 lets an area with nobody near it reach the minimum.
            int score = 1;
            // A unit is counted again for each area tile it is near, so the middle of a crowd
            // gains most. With two area tiles, a unit at distance 1 from one and 2 from the other
            // adds 10 + 1 = 11.
            foreach (var tile in Ability.GetTargetAreaTiles(context.Target).Select(context))
                foreach (var unit in Query.GetSurroundingUnits(tile, 2))
                    score += Query.GetDistance(unit, tile) < 2 ? 10 : 1;
            return score;
        }
    }
}

/// <summary>A charge that takes two turns.</summary>
public sealed class HereWeComePlaybook() : Playbook<HereWeComeAbility>(ActiveAbilityType.HereWeCome)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// Counts tiles, not units: an enemy that stands on two tiles of the path adds 2. One such tile
    /// is enough to pass.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => HereWeComeAbility.GetPathTiles(DSL).SelectTiles(context).Count(tile => tile.GetUnit(State).IsEnemy(caster, State)),
        minUtility: 1, fromWholePosition: true);
}

/// <summary>Needs four enemies in reach, as long as there are three left.</summary>
public sealed class FrenziedFiringPlaybook() : Playbook<FrenziedFiringAbility>(ActiveAbilityType.FrenziedFiring)
{
    private static readonly Fix64 _minUtility = 4;
    private const int FewEnemies = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The living enemies on the whole board, not those in reach, decide which minimum applies
        // below.
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits()).SelectUniqueUnits().Count;
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        // The check for an empty list must come first, as targets[0] would throw. A single action,
        // aimed at the first target, stands for the whole volley and is rated by the number of
        // targets. With fewer than three enemies left, int.MinValue as the minimum lets any count
        // through.
        return targets.Count == 0
            ? new()
            : GenerateBucket(casterPosition, targets[0], targets.Count, enemies < FewEnemies ? (Fix64)int.MinValue : _minUtility);
    }
}

/// <summary>Needs three enemies in reach, or all there are.</summary>
public sealed class GauntletsOfSarmanePlaybook() : Playbook<GauntletsOfSarmaneAbility>(ActiveAbilityType.GauntletsOfSarmane)
{
    private const int MinUnitsToHit = 3;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Only targetable enemies count here; others would raise the minimum in the last line
        // although they cannot be chosen.
        int enemies = DSL.Enemies(DSL.Entity(caster), DSL.AllAliveUnits(), UnitSelectionType.OnlyTargetable).Count();
        // The number hit depends on the caster's tile alone, so it is found once and used for all
        // targets.
        int hit = Ability.GetAllTargetsSelector().SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count;
        // Five enemies leave the minimum at 3, while two lower it to 2, so the ability is still
        // usable when few are left.
        return ScoreTargets(caster, casterPosition, _ => hit, minUtility: Math.Min(MinUnitsToHit, enemies));
    }
}

/// <summary>The more hits there are to spread, the likelier.</summary>
public sealed class GloomdartPlaybook() : Playbook<GloomdartAbility>(ActiveAbilityType.Gloomdart)
{
    private const int MaxHits = 9;

    /// <summary>
    /// An average of 4 hits gives 44.4, rounded up to 45 and so 0.45; 9 hits give exactly 1. The
    /// average is taken without a caster or target in the context.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) =>
        Fix64.Ceiling((Fix64)100 * Ability.NrOfHitsFormula().CalculateAverage(default) / MaxHits) / 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count, minUtility: 1);
}

/// <summary>Grows with the dead, so it waits for the first.</summary>
public sealed class GrudgemaulPlaybook() : Playbook<GrudgemaulAbility>(ActiveAbilityType.Grudgemaul)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The selector names no side, so fallen friends count as well as enemies. While nobody is
        // dead the score is 0 and misses the minimum.
        int dead = DSL.AllDeadUnits().Count();
        return ScoreTargets(caster, casterPosition, _ => dead, minUtility: 1);
    }
}

/// <summary>
/// Needs at least two enemies on the ability's target tiles, and prefers more.
/// </summary>
public sealed class GunnersKillOnSightPlaybook() : Playbook<GunnersKillOnSightAbility>(ActiveAbilityType.GunnersKillOnSight)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The selector is built once and names no target; the context passed to it below supplies
        // one for each score. A unit that covers several tiles is counted once.
        var caught = DSL.Enemies(DSL.Caster, Ability.GetTargetTiles());
        return ScoreTargets(caster, casterPosition, context => caught.SelectUniqueUnits(context).Count, minUtility: 2, fromWholePosition: true);
    }
}

/// <summary>Also strikes all who were hurt by minds this turn.</summary>
public sealed class BrimflareMissileRackPlaybook() : Playbook<BrimflareMissileRackAbility>(ActiveAbilityType.BrimflareMissileRack)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The count does not depend on the target, so all targets score alike. Until some enemy
        // has taken Psychic damage this turn it stays 0 and misses the minimum, which means that
        // damage has to be dealt before this ability is considered.
        int marked = 0;
        foreach (var enemy in Query.GetAllEnemiesOf(caster.GetCurrentOwnerEntityId()))
            if (enemy.HasTakenDamageOfDamageProfileThisTurn(DamageProfileType.Psychic)) marked++;
        return ScoreTargets(caster, casterPosition, _ => marked, minUtility: 1);
    }
}

/// <summary>The likelier, the more are pushed at once; three are enough to be sure.</summary>
public sealed class ItItchesPlaybook() : Playbook<ItItchesAbility>(ActiveAbilityType.ItItches)
{
    private const int Certain = 3;

    /// <summary>
    /// One unit gives a third, two give two thirds and three give 1; with no eligible target the
    /// result is 0. Without the cast, integer division would turn one or two units into 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) =>
        (Fix64)GetMaxNumUnitsAffected(unit, actionTiles) / Certain;

    /// <summary>
    /// A target that cannot be pushed gets null, however many units the ability would affect there.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => CanBePushed(casterPosition.MainTile, context.Target.GetUnit(State)) ? GetAffectedUnitsSelector().Count(context) : (Fix64?)null,
        minUtility: 1, fromWholePosition: true);

    private TargetsSelector GetAffectedUnitsSelector() => Ability.GetTargetUnits();

    /// <summary>
    /// Tries each eligible target from each position and keeps the highest count, so the
    /// probability reflects the best use within reach and not one particular position. Without
    /// positions or targets the result is 0.
    /// </summary>
    private int GetMaxNumUnitsAffected(IEntity unit, ICollection<UnitPosition> actionTiles)
    {
        int most = 0;
        foreach (var position in actionTiles)
            foreach (var context in GetEligibleTargetsSelectable(unit, position.MainTile))
                most = Math.Max(most, GetAffectedUnitsSelector().Count(context));
        return most;
    }

    /// <summary>
    /// Comparing with true makes a missing unit count as one that cannot be displaced. Beyond that,
    /// at least one of the tiles behind the unit, seen from the caster, must be free to take it.
    /// </summary>
    private bool CanBePushed(IEntity? casterTile, IEntity? unit) => unit?.IsDisplaceable() == true && Query.GetMinimumTiles180BehindFromTile(casterTile, unit)
        .Exists(tile => tile.IsFreeTile(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false));
}

/// <summary>Not for a lone enemy whom the normal attack would kill.</summary>
public sealed class SkarvelVrazzPlaybook() : Playbook<SkarvelVrazzAbility>(ActiveAbilityType.SkarvelVrazz)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int adjacent = Ability.GetAdjacentTargets().Count(context);
            // An allowed target without neighbours scores 1, which just meets the minimum; two
            // neighbours give 3.
            return IsDisallowedTarget(context, adjacent) ? null : 1 + adjacent;
        }
    }

    /// <summary>
    /// All three must hold to rule a target out: the ability strikes nobody beside it, fewer than
    /// two enemies stand next to the caster, and the normal attack would kill. The kill check comes
    /// last, so it is skipped once either count has already allowed the target.
    /// </summary>
    private bool IsDisallowedTarget(AbilityEntities context, int numAdjacentTargets) =>
        numAdjacentTargets <= 0 && Query.GetAdjacentEnemies(context.CasterTile, context.Caster).Count < 2 && WillNormalAttackKill(context);
}

/// <summary>Leaps along a chain of friends of the target.</summary>
public sealed class KissOfDeathPlaybook() : Playbook<KissOfDeathAbility>(ActiveAbilityType.KissOfDeath)
{
    /// <summary>
    /// The length of the chain is the score, so longer chains win, and a chain of one falls below
    /// the minimum of 2.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

/// <summary>Likes areas that enemies will have to stay beside.</summary>
public sealed class MacroPlasmaIncineratorPlaybook() : Playbook<MacroPlasmaIncineratorAbility>(ActiveAbilityType.MacroPlasmaIncinerator)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            // Three tiles, of which one is free and has two enemies beside it, give 1 + 3 + 2 = 6.
            int score = 1;
            foreach (var tile in Ability.GetTargetAreaTiles().SelectTiles(context))
            {
                score++;
                // Only a tile that could still take a unit earns the enemies beside it; an
                // occupied one keeps just its 1. An enemy next to two such tiles is counted for
                // both.
                if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
                    score += Query.GetAdjacentEnemies(tile, caster).Count;
            }
            return score;
        }
    }
}

/// <summary>Spares friends.</summary>
public sealed class BrunhalRocketLauncherPlaybook() : Playbook<BrunhalRocketLauncherAbility>(ActiveAbilityType.BrunhalRocketLauncher)
{
    private const int MainTargetWeight = 3;

    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            // Without a unit on the target the main part is 0. An enemy there, with two friends
            // and one more enemy among the additional targets, gives 3 - 2 + 1 = 2. A friend there
            // starts at -3, so it takes four additional enemies to reach the minimum of 1: friends
            // lower a score but do not forbid it.
            int score = context.Target.GetUnit(State) is { } main ? MainTargetWeight * Side(main) : 0;
            foreach (var unit in Ability.GetAdditionalTargets().SelectAllUnits(context)) score += Side(unit);
            return score;
        }

        // Anyone who is not a friend counts as 1; there is no separate test for being an enemy.
        int Side(IEntity unit) => unit.IsFriend(caster, State) ? -1 : 1;
    }
}

/// <summary>Takes two turns and needs room: only a full cone will do.</summary>
public sealed class NeedsMorePokkaPlaybook() : Playbook<NeedsMorePokkaAbility>(ActiveAbilityType.NeedsMorePokka)
{
    private static readonly Fix64 _utilityPerEnemy = 1;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// A cone that is cut short scores zero and misses the minimum of 1, however many enemies it
    /// holds.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => IsFullCone(context) ? _utilityPerEnemy * GetNumEnemiesHit(context) : Fix64.Zero, _utilityPerEnemy,
        fromWholePosition: true);

    /// <summary>
    /// Compares the tiles that the cone really gets from here with the most that its range allows,
    /// so a single missing tile is enough to reject it.
    /// </summary>
    private bool IsFullCone(AbilityEntities context) => Ability.GetTilesForConeFromTile().Count(context) == GetMaxTilesForCone();

    /// <summary>
    /// A unit that covers several tiles counts once. Friends in the cone neither add to the score
    /// nor lower it.
    /// </summary>
    private int GetNumEnemiesHit(AbilityEntities context) =>
        Ability.GetTilesForConeFromTile().SelectUniqueUnits(context).Count(unit => unit.IsEnemy(context.Caster, State));

    /// <summary>Rows of 3, 4, 5 and more tiles.</summary>
    private int GetMaxTilesForCone()
    {
        // Without the lower bound of 1, a range of 0 would make the full size 0, which an empty
        // cone would match.
        int range = Math.Max(1, Ability.Config.GetNumberConstant(AbilityConstantType.range));
        // Adds up the rows: range 1 gives 3, range 2 gives 3 + 4 = 7, range 3 gives 3 + 4 + 5 =
        // 12. One of range and range + 5 is even, so halving leaves no remainder.
        return range * (range + 5) / 2;
    }
}

/// <summary>Strikes all in reach.</summary>
public sealed class OverwhelmingWrathPlaybook() : Playbook<OverwhelmingWrathAbility>(ActiveAbilityType.OverwhelmingWrath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var targets = GetEligibleTargetsEntities(caster, casterPosition.MainTile);
        // One action on the first target stands for the whole strike and is rated by the number of
        // eligible targets. The empty list has to be handled before it is indexed.
        return targets.Count == 0 ? new() : GenerateBucket(casterPosition, targets[0], targets.Count, minUtility: 1);
    }
}

/// <summary>
/// Takes two turns, and rates a target by how many units are on the tiles next to it.
/// </summary>
public sealed class PoundThemToDustPlaybook() : Playbook<PoundThemToDustAbility>(ActiveAbilityType.PoundThemToDust)
{
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// No side is tested here for the units on those tiles. A target alone scores 1 and still
    /// passes; three units beside it give 4.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Ability.AdjacentTiles().SelectUniqueUnits(context).Count, minUtility: 1, fromWholePosition: true);
}

/// <summary>
/// Needs at least two enemies on the affected tiles.
/// </summary>
public sealed class RadBombardmentPlaybook() : Playbook<RadBombardmentAbility>(ActiveAbilityType.RadBombardment)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Uniqueness is asked for here because the count below uses SelectAllUnits; one large
        // enemy on two tiles should not reach the minimum of two alone.
        var caught = DSL.Enemies(DSL.Caster, DSL.Units(Ability.GetAffectedTiles(), unique: true));
        return ScoreTargets(caster, casterPosition, context => caught.SelectAllUnits(context).Count, minUtility: 2);
    }
}

/// <summary>On targets with other enemies beside them.</summary>
public sealed class SilentDeathPlaybook() : Playbook<SilentDeathAbility>(ActiveAbilityType.SilentDeath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // A neighbour is a condition and not a degree: one enemy beside the target or five, the
        // score is 1, and without any it is null. No accepted target is preferred to another.
        var neighbours = DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true);
        return ScoreTargets(caster, casterPosition, context => neighbours.SelectUniqueUnits(context).Count > 0 ? 1 : (Fix64?)null, minUtility: 1);
    }
}

/// <summary>Needs two enemies on the way.</summary>
public abstract class ADivePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : DiveAttackAbilityBase
{
    /// <summary>
    /// The score is one less than the number of units on the way: two give 1 and pass, a single one
    /// gives 0 and does not.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Ability.GetTargetUnitsSelector().SelectUniqueUnits(context).Count - 1, minUtility: 1);
}

public sealed class SlashingDivePlaybook() : ADivePlaybook<SlashingDiveAbility>(ActiveAbilityType.SlashingDive);
public sealed class StoopingFalconPlaybook() : ADivePlaybook<StoopingFalconAbility>(ActiveAbilityType.Brem_StoopingFalcon);

/// <summary>Covers tiles with ice, the more of them taken the better. Not on whom the normal attack would kill.</summary>
public sealed class StormcallerPlaybook() : Playbook<StormcallerAbility>(ActiveAbilityType.Stormcaller)
{
    private static readonly Fix64 _utilityPerEnemyOnIceTile = 1;

    /// <summary>
    /// The kill check uses the planned position and comes first, so the ice tiles are not even
    /// counted for a target that the normal attack would finish.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => WillNormalAttackKill(caster, context.Target, casterPosition) ? null : GetTargetUtility(context), minUtility: 1);

    /// <summary>
    /// Each ice tile with a unit on it adds 1, with no test here for whose unit it is; a unit that
    /// covers two of them adds 2. With no tile taken, the 0 misses the minimum.
    /// </summary>
    private Fix64 GetTargetUtility(AbilityEntities context) =>
        _utilityPerEnemyOnIceTile * Ability.GetAddIceTiles().SelectTiles(context).Count(tile => tile.GetUnit(State) != null);
}

/// <summary>Leaps along a chain of friends of the target.</summary>
public sealed class StormOfWrathPlaybook() : Playbook<StormOfWrathAbility>(ActiveAbilityType.StormOfWrath)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => Query.GetChainedUnits(context.Target, onlyFriends: true).Count, minUtility: 2);
}

/// <summary>Takes two turns and needs room: only a full area will do.</summary>
public sealed class TheLanternPlaybook() : Playbook<TheLanternAbility>(ActiveAbilityType.TheLantern)
{
    /// <summary>
    /// A tenth serves only to break ties: ten Thessik together weigh as much as one more enemy. The
    /// cast is needed, since 1 / 10 in integers would be 0.
    /// </summary>
    private static readonly Fix64 _utilityPerEnemy = 1, _utilityPerThessik = (Fix64)1 / 10;
    private const int FullArea = 7;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// Fewer than seven tiles give null before any enemy is looked for, so a good catch cannot make
    /// up for a cut area.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => GetNumTilesHit(context) < FullArea ? null : GetEnemiesHitUtilityForTarget(context), _utilityPerEnemy,
        fromWholePosition: true);

    private int GetNumTilesHit(AbilityEntities context) => Ability.GetTilesForTargetAreaFromTargetTile().Count(context);

    private Fix64 GetEnemiesHitUtilityForTarget(AbilityEntities context)
    {
        // Three enemies, two of them Thessik, give 3 + 0.2 = 3.2.
        var enemies = DSL.Enemies(DSL.Caster, Ability.GetTilesForTargetAreaFromTargetTile()).SelectUniqueUnits(context);
        return enemies.Count * _utilityPerEnemy + enemies.Count(enemy => enemy.HasTrait(UnitTrait.Thessik)) * _utilityPerThessik;
    }
}

/// <summary>Takes two turns and needs room for a good part of its area.</summary>
public abstract class ATheWailingDoomPlaybook<TAbility>(ActiveAbilityType activeAbilityType, int minTiles) : Playbook<TAbility>(activeAbilityType)
    where TAbility : TheWailingDoom
{
    private static readonly Fix64 _minUtility = 1;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// Two selectors work together: GetTilesInArea measures the room, and the ability's
    /// GetAffectedTiles finds the enemies. Too little room or no enemy gives null, and without the
    /// room the enemies are not looked up.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => GetTilesInArea().Count(context) >= minTiles && GetEnemiesOnTiles(context).Count is var enemies and > 0 ? enemies * _minUtility : (Fix64?)null,
        _minUtility, fromWholePosition: true);

    /// <summary>
    /// Yields the tiles that are compared with minTiles. A subclass must keep this selector and its
    /// number in step, since the number only makes sense for that shape.
    /// </summary>
    protected abstract TargetsSelector GetTilesInArea();

    private OrderedSet<IEntity> GetEnemiesOnTiles(AbilityEntities context) =>
        Query.GetEnemiesOnTiles(context.Caster, Ability.GetAffectedTiles().SelectTiles(context));
}

/// <summary>
/// An area that is partly cut off will still do as long as six of its tiles remain.
/// </summary>
public sealed class TheWailingDoomStrikesPlaybook()
    : ATheWailingDoomPlaybook<TheWailingDoomStrikesAbility>(ActiveAbilityType.TheWailingDoomStrikes, minTiles: 6)
{
    protected override TargetsSelector GetTilesInArea() => Ability.GetAreaTiles();
}

/// <summary>
/// Measures a cone, and therefore asks for twice as many tiles as the other strike.
/// </summary>
public sealed class TheWailingDoomSweepsPlaybook()
    : ATheWailingDoomPlaybook<TheWailingDoomSweepsAbility>(ActiveAbilityType.TheWailingDoomSweeps, minTiles: 12)
{
    protected override TargetsSelector GetTilesInArea() => Ability.GetConeTiles();
}

/// <summary>From the second turn on, from where its area is largest.</summary>
public sealed class TheWrathOfUlveshUnleashedPlaybook() : Playbook<TheWrathOfUlveshUnleashedAbility>(ActiveAbilityType.TheWrathOfUlveshUnleashed)
{
    /// <summary>
    /// The call to base keeps the general conditions of Playbook, which this override would
    /// otherwise replace.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        unit.GetBaseUnitComponent()!.StartedTurns > 1 && Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int range = Ability.Config.GetNumberConstant(AbilityConstantType.range);
        // Measured from all tiles that the caster would hold, with those included. Enemies play no
        // part in the number, and it is the same for each target, so only the room around a
        // position counts.
        int tiles = Query.GetSurroundingTiles(casterPosition.Tiles, range, onlyWalkable: true, includeCenter: true).Count;
        return ScoreTargets(caster, casterPosition, _ => tiles, minUtility: 1, fromWholePosition: true);
    }
}

/// <summary>Takes two turns. Not always at once, and from where it covers most tiles and enemies.</summary>
public sealed class ZavrithsFirestormPlaybook() : Playbook<ZavrithsFirestormAbility>(ActiveAbilityType.ZavrithsFirestorm)
{
    private static readonly Fix64 _chanceToUseFirstTurn = (Fix64)1 / 3, _chanceToUseSecondTurn = Fix64.Half;
    private const int Range = 2;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    /// <summary>
    /// A unit that has used the ability before repeats it without hesitation. Otherwise the chance
    /// is a third in the first turn, a half in the second and 1 from the third on. If drawn once a
    /// turn, both early turns pass unused in 2/3 * 1/2 = 1/3 of cases.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.HasUsedAbility(ActiveAbilityType)
        ? Fix64.One
        : unit.GetBaseUnitComponent()!.StartedTurns switch { 1 => _chanceToUseFirstTurn, 2 => _chanceToUseSecondTurn, _ => Fix64.One };

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // An enemy within range weighs as much as a walkable tile: 15 tiles and 2 enemies give 17.
        int covered = Query.GetSurroundingTiles(casterPosition.Tiles, Range, onlyWalkable: true, includeCenter: true).Count
            + Query.GetSurroundingEnemies(caster, casterPosition.Tiles, Range).Count;
        return ScoreTargets(caster, casterPosition, _ => covered, minUtility: 1, fromWholePosition: true);
    }
}

/// <summary>Amid three enemies or more.</summary>
public sealed class UnparalleledFerocityPlaybook() : Playbook<UnparalleledFerocityAbility>(ActiveAbilityType.UnparalleledFerocity)
{
    private const int MinEnemies = 3;

    /// <summary>
    /// Drops positions with fewer than three adjacent enemies, whatever the ability would strike
    /// from there.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit, UnitPosition position, ICollection<UnitPosition> possiblePositions) =>
        Query.GetAdjacentEnemies(position, unit).Count >= MinEnemies;

    /// <summary>
    /// Asks again with the ability's own targets, which need not be the same units as those
    /// adjacent to the position. Two give 0 and miss the minimum, four score 4.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Ability.GetTargets().SelectUniqueUnits(context).Count is var enemies and >= MinEnemies ? enemies : 0,
        minUtility: 1, fromWholePosition: true);
}

/// <summary>Along the line with most enemies. One is enough only if there is nobody to attack.</summary>
public abstract class ALineChargePlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : ALineChargeAbility
{
    private static readonly Fix64 _minUtilityIfOtherTargets = 2, _minUtilityIfNoOtherTargets = 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(
            caster, casterPosition, context => CountDrivenThrough(context),
            EnemyCouldBeDamagedWithNormalAttack(caster) ? _minUtilityIfOtherTargets : _minUtilityIfNoOtherTargets);

    /// <summary>
    /// Follows the line tile by tile and counts those held by someone other than a friend, up to
    /// the point where the charge can go no further. The selector has to yield the tiles in the
    /// order of travel, or the early stop would cut off the wrong ones.
    /// </summary>
    private int CountDrivenThrough(AbilityEntities context)
    {
        int count = 0;
        foreach (var tile in Ability.GetAllTilesInLine().SelectTiles(context))
        {
            // Tested before counting, so neither the tile that stops the charge nor anything
            // behind it adds to the result. Enemy, empty, enemy, stop, enemy gives 2.
            if (!Ability.CanContinue(DSL.Entity(tile)).ShouldTrigger(context, EventTriggerType.Custom)) break;
            if (tile.GetUnit(State) is { } unit && !unit.IsFriend(context.Caster, State)) count++;
        }
        return count;
    }
}

public sealed class UnstoppableMomentumReworkedPlaybook()
    : ALineChargePlaybook<UnstoppableMomentumReworkedAbility>(ActiveAbilityType.UnstoppableMomentumReworked);

/// <summary>Strikes all around a tile, friends too. Not for a lone enemy whom the normal attack would kill.</summary>
public sealed class ValkyrieStrikePlaybook() : Playbook<ValkyrieStrikeAbility>(ActiveAbilityType.ValkyrieStrike)
{
    /// <summary>
    /// Static fields are initialised in the order written, so _minUtility must stay behind the two
    /// it reads. It comes to 1 - 0.5 = 0.5: one enemy and one friend just pass, one enemy and two
    /// friends give 0 and do not.
    /// </summary>
    private static readonly Fix64 _enemyUtility = 1, _friendUtility = -Fix64.Half, _minUtility = _enemyUtility + _friendUtility;
    private const int CostPerPendingStrike = 20;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, _minUtility);

        Fix64? Score(AbilityEntities context)
        {
            var units = GetPossiblyTargetedUnits(context.Target);
            int friends = units.Count(unit => Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam));
            // Whoever is not a friend by current team is taken for an enemy.
            int enemies = units.Count - friends;
            // Dropping the only enemy leaves a score of 0 or less, below the minimum. First is
            // sure to find a unit here, because exactly one is no friend.
            if (enemies == 1 && WillNormalAttackKill(
                caster, units.First(unit => !Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam)), casterPosition)) enemies = 0;
            var score = enemies * _enemyUtility + friends * _friendUtility;
            // Each strike already pending on this target costs as much as twenty enemies bring,
            // which steers further strikes elsewhere. With onlyActive: false, effects that are not
            // active yet pass the test too.
            return context.Target.HasEffect(State, EffectType.ValkyrieStrike_Effect, onlyActive: false)
                ? score - CostPerPendingStrike * context.Target.GetOwnedEffects(State, EffectType.ValkyrieStrike_Effect).Count
                : score;
        }
    }

    private OrderedSet<IEntity> GetPossiblyTargetedUnits(IEntity target) => Query.GetSurroundingUnits(target, 1, includeCenter: true);
}

/// <summary>Follows the chain of enemies and machines around the target.</summary>
public sealed class ArcScourgePlaybook() : Playbook<ArcScourgeAbility>(ActiveAbilityType.ArcScourge)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The weights are the same for all targets, so they are read once before scoring.
        var (enemyUtility, machineUtility) = (GetUtilityValue("ArcScourge_AdjacentEnemies"), GetUtilityValue("ArcScourge_AdjacentMechanicalUnits"));
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            // Damage enters as its average, and the Gauss profile applies only if the ability has
            // none of its own. The leading 1 meets the minimum even where damage and chain add
            // nothing.
            var score = 1 + CalculateUtilityFromDamageEvent(
                context, Ability.GetDamage(abilityState).CalculateAverage(context), Ability.GetDamageProfileOrDefault(DamageProfileType.Gauss), Ability.GetHits());
            foreach (var unit in Query.GetChainedUnits(context.Target, onlyFriends: false, IsStruck))
                score += unit.IsEnemy(caster, State) ? enemyUtility : machineUtility;
            return score;
        }

        // Machines pass whatever their side, so the caster's own can be links of the chain;
        // friends that are not mechanical are kept out.
        bool IsStruck(IEntity unit) => unit.IsEnemy(caster, State) || unit.IsMechanical();
    }
}

/// <summary>Takes two turns. Not always in the first.</summary>
public sealed class SolarAtomizerPlaybook() : Playbook<SolarAtomizerAbility>(ActiveAbilityType.SolarAtomizer)
{
    private const int UtilityPerEnemy = 20;

    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2) && base.ShouldEvaluate(unit);

    /// <summary>
    /// One half until the unit has finished its first turn, certain after that.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.GetBaseUnitComponent()!.FinishedTurns != 0 ? Fix64.One : Fix64.Half;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            int score = 1;
            // An enemy's tile adds 21 and any other adds 1: five tiles with two enemies give 1 + 3
            // + 42 = 46. Enemies decide, and the number of tiles settles ties.
            foreach (var tile in Ability.GetTargetTiles().SelectTiles(context)) score += tile.GetUnit(State).IsEnemy(caster, State) ? 1 + UtilityPerEnemy : 1;
            return score;
        }
    }
}
