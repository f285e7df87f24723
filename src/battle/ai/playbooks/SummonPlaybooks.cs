/*
 * Decides when and where the AI uses abilities that bring units into the battle. ShouldEvaluate
 * can rule a unit out, GetUseProbability sets the chance of use, and EvaluateInternal scores the
 * targets for one caster position. Scores tend to count free tiles or enemies near the target;
 * null or a score under minUtility takes a target out. The playbooks keep no changing state of
 * their own, so each call works from the current board. The last class registers those that need
 * an explicit ability type.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the current roster that bring units.

/// <summary>Next to as many enemies as can be.</summary>
public sealed class AberrantHypermorphPlaybook() : Playbook<AberrantHypermorphAbility>(ActiveAbilityType.AberrantHypermorph)
{
    /// <summary>
    /// The position is rebuilt from the main tile alone, so further tiles of the caster are
    /// ignored. A target without adjacent enemies scores 0 and misses the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, new UnitPosition(casterPosition.MainTile), context => Query.GetAdjacentEnemies(context.Target, caster).Count, minUtility: 1);
}

/// <summary>From the second turn on, where the summon has somebody to attack.</summary>
public sealed class AlphaWarriorPlaybook() : Playbook<AlphaWarriorAbility>(ActiveAbilityType.AlphaWarrior)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    /// <summary>
    /// The range is that of the unit to be summoned, measured from the target tile. Suitable tiles
    /// all tie at 1, and the others fall below the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => Query.HasSummonTargetInAttackRangeAtTile(caster, Ability.GetSummonId(), context.Target) ? 1 : 0, minUtility: 1);
}

/// <summary>Around the target, so room counts most, and then its health.</summary>
public sealed class BioMinefieldPlaybook() : Playbook<BioMinefieldAbility>(ActiveAbilityType.BioMinefield)
{
    /// <summary>
    /// Keeps room ahead of health, whose percentage goes up to 100: three free tiles at 20 percent
    /// give 320, two at 90 percent give 290.
    /// </summary>
    private const int UtilityPerFreeTile = 100;

    /// <summary>
    /// The score reads only the target and its neighbours, so it works without a caster tile.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Query.GetFreeAdjacentTiles(context.Target).Count is var free and > 0 ? UtilityPerFreeTile * free + GetHealthPercentage(context.Target) : (Fix64?)null,
        minUtility: 1);

    /// <summary>In single precision, each step rounded by itself: the only place where a battle depends on it.</summary>
    private static int GetHealthPercentage(IEntity unit)
    {
        float share = (float)unit.GetStat(StatType.Health, StatPart.Current) / (float)unit.GetStat(StatType.Health, StatPart.Maximum);
        // The cast to int drops the fraction, so 2 of 3 health gives 66. The inner cast forces
        // rounding to single precision first; C# may otherwise carry more precision, and the
        // result could differ by one.
        return (int)(float)(share * 100f);
    }
}

/// <summary>
/// The flat score equals the minimum, so it neither drops nor prefers a target. The base class
/// learns the number of summons through GetMaxSummons.
/// </summary>
public sealed class BreathOfSilencePlaybook() : ABossSummonAbilityPlaybook<BreathOfSilenceAbility>(ActiveAbilityType.BreathOfSilence)
{
    protected override int GetMaxSummons() => Ability.GetNumSummons();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1, fromWholePosition: true);
}

/// <summary>
/// Takes the ability type as an argument because SummonPlaybookRows registers it for three of them.
/// Its score is flat, so it expresses no preference between targets.
/// </summary>
public sealed class CallGnawerSwarmsPlaybook(ActiveAbilityType activeAbilityType) : ABossSummonAbilityPlaybook<CallGnawerSwarmsAbility>(activeAbilityType)
{
    protected override int GetMaxSummons() => Ability.GetNumSummons();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1, fromWholePosition: true);
}

/// <summary>Where there is room for decoys, and friends that profit from them.</summary>
public sealed class CultDemagoguePlaybook() : ComparablePlaybook<CultDemagogueAbility>(ActiveAbilityType.CultDemagogue)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The weight is the same for all targets, so it is looked up once, outside the local
        // function.
        var utility = GetUtilityValue("CultDemagogue_FriendlyDecoysAndNeophytes");
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1, fromWholePosition: true);

        Fix64? Score(AbilityEntities context)
        {
            // Both room and supply limit the decoys: five free tiles and an amount of 3 give 3.
            int decoys = Math.Min(Ability.PossibleTilesForDecoys().SelectTiles(context).Count, Ability.GetDecoyAmount(abilityState));
            // The two selectors for friends receive only the target, so the caster's position does
            // not affect their counts.
            var around = new AbilityEntities(target: context.Target);
            int friends = Ability.FriendlyDecoysAroundTarget().SelectUniqueUnits(around).Count
                + Ability.FriendlyNeophytesAroundTarget().SelectUniqueUnits(around).Count;
            // With a weight of 0.5, three decoys and two friends give 3.5. The leading 1 lets a
            // target with neither still meet the minimum.
            return 1 + utility * (decoys + friends);
        }
    }
}

/// <summary>The likelier, the longer the battle and the more enemies there are.</summary>
public sealed class DaGreatHurrokPlaybook() : Playbook<DaGreatHurrokAbility>(ActiveAbilityType.DaGreatHurrok)
{
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int summons = Ability.AmountOfSummon2().CalculateAverage(new AbilityEntities(caster: unit));
        // Counted in percent: 50 for each started turn after the first, and 20 for each average
        // summon beyond five. Turn 1 with five summons gives 0, turn 2 with seven gives 100 + 40 -
        // 50 = 90, so 0.9, and turn 3 reaches 1 by turns alone.
        return (Fix64)(50 * unit.GetBaseUnitComponent()!.StartedTurns + 20 * Math.Max(summons - 5, 0) - 50) / 100;
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, fromWholePosition: true);
}

/// <summary>The likelier, the more can come down and the worse the caster fares.</summary>
public sealed class DeathFromAbovePlaybook() : Playbook<DeathFromAboveAbility>(ActiveAbilityType.DeathFromAbove)
{
    private static readonly Fix64 _probabilityPerSummon = (Fix64)15 / 100;

    /// <summary>
    /// Makes its own roll, because the chance depends on the targets that the unit could reach from
    /// any of its movement tiles.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit)
    {
        int room = 0;
        // The roomiest single target sets the limit. Adding the targets up would overstate what
        // one cast can bring.
        foreach (var target in GetAllValidTargetsFromAllPossibleMovementTiles(unit).AllTargets) room = Math.Max(room, CountSpawnTiles(target));
        if (room == 0) return false;
        int summons = Math.Min(Ability.GetNumSummons(unit), room);
        // Missing health raises the chance only if at least one unit can come. Three summons at 60
        // percent health give 0.45 + 0.40 = 0.85.
        return Random.NextBool(
            summons < 1 ? Fix64.Zero : _probabilityPerSummon * summons + (Fix64)(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct)) / 100);
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => CountSpawnTiles(context.Target), minUtility: 1);

    /// <summary>
    /// Serves both the roll and the scoring, so the two measure room in the same way.
    /// </summary>
    private int CountSpawnTiles(IEntity target) => Ability.GetPossibleSpawnTiles(DSL.Entity(target)).Count();
}

/// <summary>Where the spotter and those who come after it have somebody to attack.</summary>
public sealed class ForwardSpotterPlaybook() : Playbook<ForwardSpotterAbility>(ActiveAbilityType.ForwardSpotter)
{
    /// <summary>
    /// Scoring starts from the target and never reads the caster's tile.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// Counts the free neighbouring tiles from which a further summon could attack. Two of them
    /// give 3, and none gives 1, which still meets the minimum.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true)
            .Count(tile => Query.HasSummonTargetInAttackRangeAtTile(caster, Ability.GetSummonId(), tile)),
        minUtility: 1);
}

/// <summary>The healthier the caster, the more summons it waits for.</summary>
public sealed class GetEmGrubbsPlaybook() : Playbook<GetEmGrubbsAbility>(ActiveAbilityType.GetEmGrubbs)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Room depends on the caster's position and not on a target, so it is counted once and
        // handed to the bucket helper with the required minimum.
        int tiles = Ability.GetSpawnTileSelector().SelectTiles(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile)).Count;
        return GenerateBucket(casterPosition, caster, tiles, GetMinSummonsToUse(caster));
    }

    /// <summary>
    /// The arms are tested in order: 49 percent gives 1, 50 and 74 give 2, and 75 or more gives 3.
    /// A badly hurt caster thus settles for a single summon.
    /// </summary>
    private static int GetMinSummonsToUse(IEntity caster) => caster.GetStat(StatType.Health, StatPart.CurrentPct) switch { < 50 => 1, < 75 => 2, _ => 3 };
}

/// <summary>Where there are enemies within three tiles.</summary>
public sealed class ZibbTankPlaybook() : Playbook<ZibbTankAbility>(ActiveAbilityType.ZibbTank)
{
    private const int Range = 3;

    /// <summary>
    /// Only the main tile of the caster's position is passed on. A tile with nobody to fight in
    /// range scores 0 and is dropped.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, new UnitPosition(casterPosition.MainTile), context => GetUtility(caster, context.Target), minUtility: 1);

    /// <summary>
    /// Counts whoever is not a friend, which is wider than IsEnemy: a unit that is neither friend
    /// nor enemy would count too.
    /// </summary>
    private int GetUtility(IEntity caster, IEntity tile) =>
        Query.GetSurroundingUnits(tile, Range).Count(unit => !Query.AreFriends(unit, caster, UnitTeamSelectionType.ByCurrentTeam));
}

/// <summary>When enemies are two tiles away: with room for all, and close to the nearest.</summary>
public sealed class MasterOfTheTutelariesPlaybook() : Playbook<MasterOfTheTutelariesAbility>(ActiveAbilityType.MasterOfTheTutelaries)
{
    private const int Distance = 2, MinFreeTiles = 3, UtilityPerEnemyOrTile = 10, NearestEnemyUtility = 100;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Measured from the caster's present tile instead of casterPosition, so the count is the
        // same for each position that is evaluated.
        int near = Query.GetUnitsAtDistance(caster.GetMainTile(State), Distance).Count(unit => unit.IsEnemy(caster, State));
        // Also ensures that an enemy exists before the nearest one is used below without a null
        // check.
        if (near < 1) return new();
        var nearest = Query.GetNearestEnemy(caster).GetMainTile(State);
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        Fix64? Score(AbilityEntities context)
        {
            int free = Query.GetFreeAdjacentTiles(context.TargetTiles ?? []).Count;
            if (free < MinFreeTiles) return null;
            // Only the surplus over one enemy and three free tiles counts. Two enemies and four
            // free tiles give 1 + 10 * 2 = 21, or 121 when the target is exactly two tiles from
            // the nearest enemy.
            return 1 + UtilityPerEnemyOrTile * (near - 1 + free - MinFreeTiles)
                + (Query.GetDistance(nearest, context.Target) == Distance ? NearestEnemyUtility : 0);
        }
    }
}

/// <summary>The likelier, the more can return.</summary>
public sealed class ResurrectionOrbPlaybook() : Playbook<ResurrectionOrbAbility>(ActiveAbilityType.ResurrectionOrb)
{
    private static readonly Fix64 _probabilityPerSummon = (Fix64)2 / 10;

    /// <summary>
    /// Three summons give 0.6 and five give 1; the clamp holds larger numbers at 1. Without summons
    /// or room the chance is 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Clamp(_probabilityPerSummon * GetNumSummons(unit), Fix64.Zero, Fix64.One);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => GetNumPossibleSpawnTilesForTarget(context.Target), minUtility: 1);

    private int GetNumPossibleSpawnTilesForTarget(IEntity unit) => Ability.GetPossibleSpawnTiles(DSL.Entity(unit)).Count();
    /// <summary>
    /// The lesser of supply and room. Room is measured around the caster here, while the scoring
    /// measures it around each target.
    /// </summary>
    private int GetNumSummons(IEntity unit) => Math.Min(Ability.GetMaxSummons(unit), GetNumPossibleSpawnTilesForTarget(unit));
}

/// <summary>
/// All or nothing: a target scores 1 if it has enough free neighbouring tiles for the full number
/// of summons. Otherwise null drops it, so no minimum is passed.
/// </summary>
public sealed class ScarabHivePlaybook() : Playbook<ScarabHiveAbility>(ActiveAbilityType.ScarabHive)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true).Count >= ScarabHiveAbility.NUM_SUMMONS ? 1 : (Fix64?)null);
}

/// <summary>Half as likely when it could attack instead.</summary>
public sealed class ScarabSummonPlaybook() : Playbook<ScarabSummonAbility>(ActiveAbilityType.ScarabSummon)
{
    protected override Fix64 GetUseProbability(IEntity unit) =>
        EnemyCouldBeDamagedWithNormalAttack(unit) ? Fix64.Half : Fix64.One;

    /// <summary>
    /// The cast makes this a Fix64 division, giving 1.5; in integers 3 / 2 would be 1.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

/// <summary>Where enemies are two tiles away.</summary>
public sealed class SporeMineLauncherPlaybook() : Playbook<SporeMineLauncherAbility>(ActiveAbilityType.SporeMineLauncher)
{
    private const int Distance = 2;

    public override bool CanHandleNullCasterTile => true;

    /// <summary>
    /// The caster serves only to tell enemies from others; distance is measured from the target
    /// tile. Two enemies at that distance give 3.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => 1 + Query.GetUnitsAtDistance(context.TargetTile, Distance).Count(unit => unit.IsEnemy(caster, State)),
        minUtility: 1);
}

/// <summary>The likelier, the longer the battle.</summary>
public sealed class SpawnShamblorsPlaybook() : Playbook<SpawnShamblorsAbility>(ActiveAbilityType.Shamblors)
{
    private static readonly Fix64 _probabilityPerTurn = (Fix64)2 / 10;

    /// <summary>
    /// Rises in equal steps, from 0.2 after one started turn to 0.8 after four.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns * _probabilityPerTurn;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

/// <summary>Needs room for half of them.</summary>
public sealed class SpawnSkitterlingsPlaybook(ActiveAbilityType activeAbilityType) : ABossSummonAbilityPlaybook<SpawnSkitterlingsAbility>(activeAbilityType)
{
    /// <summary>
    /// Also the limit for the tile search below, so the summon count and the room test agree.
    /// </summary>
    protected override int GetMaxSummons() => Ability.GetMaxSummons();

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int max = GetMaxSummons();
        // Half of the maximum is required, rounded down but at least 1: a maximum of 6 needs 3
        // tiles.
        return ScoreTargets(
            caster, casterPosition, context => GetNumPossibleSummonsFromTile(Ability.GetStartingTileSelector().SelectTile(context), max),
            Math.Max(max / 2, 1), fromWholePosition: true);
    }

    private int GetNumPossibleSummonsFromTile(IEntity? start, int max)
    {
        // No starting tile means no room, and 0 is below the lowest possible minimum of 1.
        if (start == null) return 0;
        OrderedSet<IEntity> found = [];
        FindPossibleSpawnTiles(found, start, 0, max);
        return found.Count;
    }

    /// <summary>
    /// Adds the tile, then follows its free neighbours one after another. All calls share the set,
    /// which both prevents a tile from being counted twice and carries the running total.
    /// </summary>
    private void FindPossibleSpawnTiles(OrderedSet<IEntity> found, IEntity tile, int depth, int max)
    {
        if (depth > max || found.Count >= max || !tile.IsEmptyOrSteppable(State)) return;
        found.Add(tile);
        if (found.Count >= max) return;
        // Deeper calls may have added a neighbour since the query ran, so membership is tested
        // right before each step.
        foreach (var next in Query.GetAdjacentTiles(tile, onlyEmptyOrSteppable: true))
            if (!found.Contains(next)) FindPossibleSpawnTiles(found, next, depth + 1, max);
    }
}

/// <summary>For who has or had others under command, the likelier the healthier. Not when somebody could be killed instead.</summary>
public sealed class SupremeCommanderPlaybook() : Playbook<SupremeCommanderAbility>(ActiveAbilityType.SupremeCommander)
{
    /// <summary>
    /// The roll comes last, so a random number is drawn only for a unit that passes the other
    /// tests. The chance is one half plus half of the health share: 0.7 at 40 percent and 1 at full
    /// health.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        !EnemyWillBeKilledWithNormalAttack(unit)
        && (DSL.AllAliveUnits() + DSL.AllDeadUnits()).SelectUniqueUnits(default, UnitSelectionType.Any).Exists(other => IsFriendlyBrannoch(other, unit))
        && Random.NextBool(Fix64.Half + unit.GetComponent<HealthComponent>().RemainingPercentage() / 2);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);

    /// <summary>
    /// The link is the parent id kept by the other unit. A child that is no longer a friend does
    /// not count.
    /// </summary>
    private bool IsFriendlyBrannoch(IEntity other, IEntity unit) =>
        other.TryGetComponent(out ChildComponent? child) && child.ParentId == unit.Id && other.IsFriend(unit, State);
}

/// <summary>The likelier, the longer the battle and the more profit from it.</summary>
public sealed class HurrokPlaybook() : Playbook<HurrokAbility>(ActiveAbilityType.Hurrok)
{
    private static readonly Fix64 _probabilityPerTurnAndUnit = (Fix64)5 / 100;

    /// <summary>
    /// The positions are not used. Three started turns and four units give 0.6, and with nobody to
    /// profit yet the chance is 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit, ICollection<UnitPosition> actionTiles) =>
        unit.GetBaseUnitComponent()!.StartedTurns * GetNumExistingUnitsBuffed(unit) * _probabilityPerTurnAndUnit;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int room = Ability.GetPossibleSummonTiles().Count(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        // Adds the units already there to those that would come, as far as there is room: four
        // present, three summons and two tiles give 6.
        int profit = GetNumExistingUnitsBuffed(caster) + Math.Min(Ability.GetNumSummons(), room);
        // The score is the same for each target, so it compares caster positions, not targets.
        return ScoreTargets(caster, casterPosition, _ => profit, minUtility: 1);
    }

    /// <summary>
    /// Used for both the chance and the score, so they agree on who profits.
    /// </summary>
    private int GetNumExistingUnitsBuffed(IEntity caster) => Ability.GetBuffedUnitsSelector().SelectUniqueUnits(new AbilityEntities(caster: caster)).Count;
}

/// <summary>Those whose playbooks are not named after their ability.</summary>
public sealed class SummonPlaybookRows : IPlaybookRows
{
    /// <summary>
    /// Registers factories, so a playbook is created when its factory is called and not here.
    /// </summary>
    public void AddTo(PlaybookRegistrations registrations)
    {
        // The loop variable is new in each iteration. With one shared variable, all three
        // factories would use the last type.
        foreach (var type in new[] { ActiveAbilityType.CallGnawerSwarms, ActiveAbilityType.CallGnawerSwarms2, ActiveAbilityType.CallGnawerSwarms3 })
            registrations.Add(type, () => new CallGnawerSwarmsPlaybook(type));
        foreach (var type in new[] { ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3 })
            registrations.Add(type, () => new SpawnSkitterlingsPlaybook(type));
        registrations.Add(ActiveAbilityType.Shamblors, () => new SpawnShamblorsPlaybook());
        registrations.Add(ActiveAbilityType.Brem_StoopingFalcon, () => new StoopingFalconPlaybook());
        registrations.Add(ActiveAbilityType.Burrowers_Appear, () => new BurrowersPlaybook_Appear());
    }
}
