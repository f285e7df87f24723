/*
 * Decides for the computer when a unit uses one of these abilities, and on whom. Where a playbook
 * overrides ShouldEvaluate or GetUseProbability, that gate comes first; EvaluateInternal then
 * turns the eligible targets of one caster position into a bucket of actions, usually by handing
 * ScoreTargets a scoring function. A null score leaves a target out, and minUtility is the bar
 * that a score has to reach. The playbooks keep no changing fields, so their answers come from the
 * current battle state and, in some, a random draw.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the current roster that depend on whom they are used on.

/// <summary>Costs health, so a healthy unit waits.</summary>
public sealed class BlackRagePlaybook() : Playbook<BlackRageAbility>(ActiveAbilityType.BlackRage)
{
    private static readonly Fix64 _probabilityWhenCostly = (Fix64)4 / 10;

    /// <summary>
    /// Compares the health percentage after use with the present one. If the use would leave 40
    /// percent, a unit at 70 gets a probability of 0.4, while a unit at 30 or at exactly 40 loses
    /// nothing and gets 1.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit)
    {
        int after = Ability.GetHealthPercentageAfterUse(GetAbilityState(unit)).CalculateAverage(default);
        return after < unit.GetStat(StatType.Health, StatPart.CurrentPct) ? _probabilityWhenCostly : Fix64.One;
    }

    /// <summary>
    /// The score is the predicted result of a normal attack on the target from this position, not a
    /// value of the ability itself.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => CalculateUtilityFromDamageEvent(
            new ProbableDamageEvent(context.Target, Query.GetNormalAttackPrediction(caster, context.Target, casterPosition)), caster, casterPosition),
        minUtility: 1, fromWholePosition: true);
}

/// <summary>From the second turn on. Prefers healthy units, and those that did not sneak in.</summary>
public sealed class ExemplarOfHatePlaybook() : Playbook<ExemplarOfHateAbility>(ActiveAbilityType.ExemplarOfHate)
{
    public override bool ShouldEvaluate(IEntity unit) => unit.GetBaseUnitComponent()!.StartedTurns > 1;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, context => Score(context.Target), minUtility: 1);

        // Objects get no score. A target of the Chaos trait at 80 percent health that did not
        // infiltrate gets 1 + 0.8 + 2 + 1 = 4.8, an infiltrator at full health without that trait
        // 1 + 1 = 2. The cast comes before the division because integer division would turn 80 /
        // 100 into 0.
        static Fix64? Score(IEntity target) => target.HasTrait(UnitTrait.Object)
            ? null
            : 1 + (Fix64)target.GetStat(StatType.Health, StatPart.CurrentPct) / 100 + (target.HasTrait(UnitTrait.Infiltrate) ? 0 : 2)
              + (target.HasTrait(UnitTrait.Chaos) ? 1 : 0);
    }
}

/// <summary>
/// Gives the same score of 1 to whichever target is eligible, so the score expresses no preference
/// between them.
/// </summary>
public sealed class GrapnelLauncherPlaybook() : Playbook<GrapnelLauncherAbility>(ActiveAbilityType.GrapnelLauncher)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>Breaks up who lies in wait, and likes enemies close together or with room around them.</summary>
public sealed class HammerOfWrathPlaybook() : Playbook<HammerOfWrathAbility>(ActiveAbilityType.HammerOfWrath)
{
    /// <summary>
    /// The overwatch bonus equals that of 20 free tiles, so room around a target cannot
    /// realistically outweigh it; only the damage part can.
    /// </summary>
    private const int OverwatchUtility = 100, UtilityPerFreeTile = 5;

    /// <summary>
    /// Gives way to the normal attack only when a kill is predicted as certain. HolyDuelPlaybook
    /// below already steps back when a kill is possible.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyWillBeKilledWithNormalAttack(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        // Adds up four parts: overwatch, the main hit, the hits on neighbours and the free tiles.
        // A target in overwatch with three free tiles starts from 100 + 3 * 5 = 115, to which the
        // damage parts are added.
        Fix64? Score(AbilityEntities context)
        {
            Fix64 score = context.Target.HasTrait(UnitTrait.Overwatch) ? OverwatchUtility : 0;
            score += CalculateUtilityFromDamageEvent(
                context, Ability.GetMinDamage(abilityState), Ability.GetDamageProfileOrDefault(DamageProfileType.Power), Ability.GetHits());
            // Neighbours are scored with the ability's second set of damage, profile and hits, so
            // the two sets must not be mixed up. The unit is passed explicitly because the context
            // still names the main target.
            foreach (var unit in Ability.GetAdjacentTargets().SelectUniqueUnits(context))
                score += CalculateUtilityFromDamageEvent(
                    caster, unit, context.CasterPosition, Ability.GetMinDamage2(abilityState), Ability.GetDamageProfile2OrDefault(DamageProfileType.Physical),
                    Ability.GetHits2());
            // The query narrows the tiles to empty or steppable ones, and CanAddUnit then checks
            // that a unit could really be placed there. Both have to pass before a tile counts.
            foreach (var tile in Query.GetAdjacentTiles(context.Target, onlyEmptyOrSteppable: true))
                if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) score += UtilityPerFreeTile;
            return score;
        }
    }
}

/// <summary>Would rather hit a machine, half of the time.</summary>
public sealed class HeavyRailRiflePlaybook() : Playbook<HeavyRailRifleAbility>(ActiveAbilityType.HeavyRailRifle)
{
    /// <summary>
    /// The scoring below passes casterPosition on without reading a tile from it, and the damage
    /// figures do not depend on where the caster stands.
    /// </summary>
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // The damage is dealt by a separate triggered ability, so profile, hits and amount are
        // read from that one and not from Ability. First throws if the database holds no ability
        // of this type.
        var shot = AbilitiesDatabase.GetTriggered(TriggeredAbilityType.HeavyRailRifle_Attack).OfType<HeavyRailRifle_AttackAbility>().First();
        var profile = shot.GetAttackUnitDamageProfile();
        int hits = shot.GetAttackUnitHits().CalculateAverage(default);
        // Hits and damage are averaged once with an empty context, so the same figures serve for
        // the targets scored below; nothing that depends on the target may be added here.
        int damage = shot.GetBaseUnitDamageAmount(abilityState).CalculateAverage(default);
        // A machine gets either int.MaxValue, which puts it ahead of ordinary damage scores, or 1,
        // which leaves it behind nearly anything. The draw is repeated for each machine scored, so
        // of two machines one may be raised and the other not.
        return ScoreTargets(
            caster, casterPosition,
            context => !context.Target.IsMachine() ? CalculateUtilityFromDamageEvent(context, damage, profile, hits)
                : ShouldPreferMachine() ? int.MaxValue : 1,
            minUtility: 1, fromWholePosition: true);
    }

    private bool ShouldPreferMachine() => Random.NextBool(50);
}

/// <summary>Only for the toughest enemy of all.</summary>
public sealed class HeraldOfTheApocalypsePlaybook() : Playbook<HeraldOfTheApocalypseAbility>(ActiveAbilityType.HeraldOfTheApocalypse)
{
    /// <summary>
    /// The highest score among all enemies serves as the minimum, so only targets that equal it
    /// pass. With 60 health and 4 armour (240) against 100 health and 2 armour (200), the bar is
    /// 240 and the first enemy is the only candidate.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => GetScore(context.Target), GetHighestEnemyScore(caster));

    /// <summary>
    /// Starts at 1 rather than 0. Enemies without armour score 0, so if nobody has armour the bar
    /// stays at 1 and no target reaches it.
    /// </summary>
    private Fix64 GetHighestEnemyScore(IEntity caster)
    {
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, GetScore(enemy));
        return highest;
    }

    private static int GetScore(IEntity enemy) => enemy.GetStat(StatType.Health, StatPart.Current) * enemy.GetStat(StatType.FixedArmor, StatPart.Current);
}

/// <summary>For a hero with an enemy at hand.</summary>
public sealed class HeroicFusilladePlaybook() : Playbook<HeroicFusilladeAbility>(ActiveAbilityType.HeroicFusillade)
{
    /// <summary>
    /// The neighbours within one tile of the hero are tested as enemies of the caster, not of the
    /// hero. A hero without such a neighbour, or a target that is no hero, gets null.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => context.Target.HasTrait(UnitTrait.Hero) && Query.GetSurroundingUnits(context.TargetTiles, 1).Any(unit => unit.IsEnemy(caster, State))
            ? 1
            : (Fix64?)null,
        minUtility: 1, fromWholePosition: true);
}

/// <summary>Challenges the strongest, unless somebody could be killed without.</summary>
public sealed class HolyDuelPlaybook() : Playbook<HolyDuelAbility>(ActiveAbilityType.HolyDuel)
{
    /// <summary>
    /// Uses the looser test of the two: even a possible kill by normal attack keeps the duel back.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyMightBeKilledWithNormalAttack(unit);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current));
}

/// <summary>Only on the healthiest enemy of all, and with room around it.</summary>
public sealed class IncursionPlaybook() : Playbook<IncursionAbility>(ActiveAbilityType.Incursion)
{
    /// <summary>
    /// The bar comes from all enemies, including those without room. If the healthiest has 120
    /// health but one free tile, and another has 90 and four free tiles, the first gets null, the
    /// second misses the bar of 120, and the ability is not used.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => IsValidTarget(context.Target) ? GetUtility(context.Target) : (Fix64?)null, GetHighestUtility(caster));

    private Fix64 GetHighestUtility(IEntity caster)
    {
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, GetUtility(enemy));
        return highest;
    }

    private static int GetUtility(IEntity enemy) => enemy.GetStat(StatType.Health, StatPart.Current);
    /// <summary>
    /// At least two adjacent tiles must be empty or steppable; a single one is not enough.
    /// </summary>
    private bool IsValidTarget(IEntity target) => Query.GetAdjacentTiles(target, onlyEmptyOrSteppable: true).Count > 1;
}

/// <summary>Not where the normal attack is enough.</summary>
public sealed class SlayMaimSearPlaybook() : Playbook<SlayMaimSearAbility>(ActiveAbilityType.SlayMaimSear)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        return ScoreTargets(caster, casterPosition, Score, minUtility: 1);

        // A target that the normal attack would kill gets null. For others only the first attack
        // is counted, averaged for this very target, so the score leaves out whatever follows it.
        Fix64? Score(AbilityEntities context) => WillNormalAttackKill(context)
            ? null
            : CalculateUtilityFromDamageEvent(
                context, Ability.GetFirstAttackDamage(abilityState, isPrediction: true).CalculateAverage(context), Ability.GetFirstAttackDamageProfile(),
                Ability.GetFirstAttackHits().CalculateAverage(context));
    }
}

/// <summary>
/// Ranks targets by the expected utility of the main attack. The damage is worked out once for the
/// caster, and the minimum of 0 lets through even a target on which the attack is worth nothing.
/// </summary>
public sealed class LivingBatteringRamPlaybook() : Playbook<LivingBatteringRamAbility>(ActiveAbilityType.LivingBatteringRam)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        int damage = Ability.GetMainAttackDamage(abilityState, isPrediction: true).CalculateAverage(default);
        return ScoreTargets(
            caster, casterPosition,
            context => CalculateUtilityFromDamageEvent(
                context, damage, Ability.GetDamageProfileOrDefault(DamageProfileType.Physical), Ability.GetMainAttackHits()),
            minUtility: 0, fromWholePosition: true);
    }
}

/// <summary>
/// Offers the eligible targets at an equal score of 1, without weighing damage or health.
/// </summary>
public sealed class MachineTestPlaybook() : Playbook<MachineTestAbility>(ActiveAbilityType.MachineTest)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>Takes over the healthiest.</summary>
public sealed class MindControlPlaybook() : Playbook<MindControlAbility>(ActiveAbilityType.MindControl)
{
    /// <summary>
    /// Compares health points, not percentages: a unit with 150 of 300 left is preferred to an
    /// unhurt one with 100.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, static context => context.Target.GetStat(StatType.Health, StatPart.Current), minUtility: 1, fromWholePosition: true);
}

/// <summary>Aims when there is nobody to shoot at, and sometimes otherwise.</summary>
public sealed class PrecisionShot_AimPlaybook() : Playbook<PrecisionShot_AimAbility>(ActiveAbilityType.PrecisionShot_Aim)
{
    /// <summary>
    /// The health limit is inclusive, so a unit at 61 percent may still aim while targets are in
    /// reach, and one at 60 may not.
    /// </summary>
    private const int LowHealthPercentage = 61, ChanceWithTargets = 20, ChanceWithoutTargets = 80;

    public override bool ShouldEvaluate(IEntity unit)
    {
        // Asked more than once for each decision: the bonus stays until the unit aims.
        if (unit.GetBaseUnitComponent()!.Bonus.Contains(UnitBonus.ForceAbilityOnFirstTurn)) return true;
        // Covers the targets from all positions the unit could attack from, grouped by position,
        // because CanKill needs to know where each shot would come from.
        var targets = GetAllNormalAttackTargets(unit);
        if (targets.AllTargets.Count == 0) return Random.NextBool(ChanceWithoutTargets);
        // The cheap health test comes first, then the search for a kill, and the random number is
        // drawn only if both allow aiming. Reordering would change how many draws are made.
        return unit.GetStat(StatType.Health, StatPart.CurrentPct) >= LowHealthPercentage && !CanKill() && Random.NextBool(ChanceWithTargets);

        // Tests each target from each position that reaches it, since the prediction depends on
        // both, and stops at the first certain kill.
        bool CanKill()
        {
            foreach (var (position, reached) in targets.TargetsByPosition)
                foreach (var target in reached)
                    if (Query.GetNormalAttackPrediction(unit, target, position).WillBeKill) return true;
            return false;
        }
    }

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

/// <summary>Shoots as soon as it has aimed.</summary>
public sealed class PrecisionShot_AttackPlaybook() : Playbook<PrecisionShot_AttackAbility>(ActiveAbilityType.PrecisionShot_Attack)
{
    /// <summary>
    /// The aiming effect is the signal that links the two steps. It counts even while inactive,
    /// which onlyActive: false asks for.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => unit.HasEffect(State, EffectType.PrecisionShot_Aim, onlyActive: false);

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => (Fix64)3 / 2, minUtility: 1);
}

/// <summary>Marks whom the normal attack would not kill.</summary>
public sealed class RevealPlaybook() : Playbook<RevealAbility>(ActiveAbilityType.Reveal)
{
    /// <summary>
    /// Targets that would die to a normal attack from this position get null; the rest are equal at
    /// 1.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition, context => WillNormalAttackKill(caster, context.Target, casterPosition) ? (Fix64?)null : 1, minUtility: 1);
}

/// <summary>Prefers targets that lead others, and that have somebody to attack.</summary>
public sealed class AttemptedPossessionPlaybook() : Playbook<AttemptedPossessionAbility>(ActiveAbilityType.AttemptedPossession)
{
    /// <summary>
    /// Scores run from 1 to 3. A target that leads units and can attack somebody from where it
    /// stands gets 3, and one with neither stays at 1. The attack check uses the target's own
    /// position, because the target would be the attacker.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + (context.Target.GetChildrenUnits(State).Count > 0 ? 1 : 0)
            + (GetEligibleTargetsForNormalAttack(context.Target, context.TargetPosition).Count > 0 ? 1 : 0),
        minUtility: 1);
}

/// <summary>
/// Ranks targets by expected damage at the ability's current level. The leading 1 lets a target
/// with a damage utility of 0 still meet the minimum of 1.
/// </summary>
public sealed class SentinelDirectivesPlaybook() : Playbook<SentinelDirectivesAbility>(ActiveAbilityType.SentinelDirectives)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => 1 + CalculateUtilityFromDamageEvent(
            context, Ability.Config.GetVariableForLevel(AbilityVariableType.minDmg, abilityState),
            Ability.GetDamageProfileOrDefault(DamageProfileType.None), Ability.GetHits()),
        minUtility: 1, fromWholePosition: true);
}

/// <summary>Only at targets as strong as the strongest enemy.</summary>
public sealed class SendInTheNextWavePlaybook() : Playbook<SendInTheNextWaveAbility>(ActiveAbilityType.SendInTheNextWave)
{
    /// <summary>
    /// The bar is the highest attack among all enemies, whether or not they can be targeted from
    /// here. With attacks of 30, 30 and 25 both units at 30 qualify; if neither is eligible, the
    /// one at 25 is not taken instead.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static context => context.Target.GetStat(StatType.Attack, StatPart.Current), GetHighestEnemyAttackStat(caster));

    private Fix64 GetHighestEnemyAttackStat(IEntity caster)
    {
        int highest = 1;
        foreach (var enemy in GetAllEnemies(caster)) highest = Math.Max(highest, enemy.GetStat(StatType.Attack, StatPart.Current));
        return highest;
    }
}

/// <summary>
/// Treats the eligible targets alike, with a fixed score of 1 that just meets the minimum.
/// </summary>
public sealed class TestDamageMachinePlaybook() : Playbook<TestDamageMachineAbility>(ActiveAbilityType.TestDamageMachine)
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, static _ => 1, minUtility: 1);
}

/// <summary>Takes two turns, and marks whoever comes first.</summary>
public sealed class TargetingProtocolsPlaybook() : Playbook<TargetingProtocolsAbility>(ActiveAbilityType.TargetingProtocols)
{
    /// <summary>
    /// Starting with fewer than two turns left would leave the ability unfinished, so it is not
    /// considered then.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => Query.HasMinimumRemainingTurns(unit, 2);

    /// <summary>
    /// Skips scoring altogether: each eligible target gets an action.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithActionForEveryEligibleTarget(caster, casterPosition);
}

/// <summary>Turns from one target to the next, and likes a good place.</summary>
public sealed class TreasonOfZavrithPlaybook() : Playbook<TreasonOfZavrithAbility>(ActiveAbilityType.TreasonOfZavrith)
{
    private static readonly Fix64 _useProbability = Fix64.Half;

    /// <summary>
    /// One tile anywhere on the board that can take a unit is enough to go on. Only then is the
    /// base check asked, and without such a tile the answer is false whatever the probability.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit)
    {
        foreach (var tile in State.GetAllTiles())
            if (tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) return base.ShouldEvaluate(unit);
        return false;
    }

    protected override Fix64 GetUseProbability(IEntity unit) => _useProbability;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Worked out once, because it depends on the caster's position alone. It shifts all
        // targets of this position equally, so it ranks places against each other and not targets.
        var placeUtility = GetMovementUtility(caster, casterPosition);
        // The stored value is kept per caster and per target, so one unit's uses do not lower the
        // score of a target for another.
        var usesOnTarget = DSL.GetPersistentData(ActiveAbilityType, DSL.Caster, DSL.EntityId(DSL.Target));
        // A target with a pending attack and a stored value of 2 gets 10 - 1 - 2 = 7 plus the
        // place utility, an untouched one 10 plus the same. The growing deduction is what moves
        // the choice on to other targets.
        return ScoreTargets(
            caster, casterPosition,
            context => 10 - (Query.GetActiveEffects(EffectType.GazeOfOstrevan_PendingAttack, context.Target).Count > 0 ? 1 : 0)
                - usesOnTarget.CalculateAverage(context) + placeUtility,
            fromWholePosition: true);
    }
}

/// <summary>Fires on any target.</summary>
public sealed class TwinSeekerMissileSystemPlaybook() : Playbook<TwinSeekerMissileSystemAbility>(ActiveAbilityType.TwinSeekerMissileSystem)
{
    public override bool CanHandleNullCasterTile => true;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        // Picks one eligible target at random for this position and gives it utility 1. If there
        // is nobody to pick, the selection is null and the bucket stays empty.
        var targets = GetEligibleTargetsEntities(caster, casterPosition);
        return DSL.PickRandomly(DSL.Entities([.. targets]), 1).SelectUnit() is { } target ? GenerateBucket(casterPosition, target, 1) : new();
    }
}

/// <summary>Stuns the healthiest, unless somebody could be killed instead.</summary>
public sealed class PellenorSplendoraPlaybook() : Playbook<PellenorSplendoraAbility>(ActiveAbilityType.PellenorSplendora)
{
    /// <summary>
    /// Only a certain kill by normal attack holds the stun back; a merely possible one does not.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) => !EnemyWillBeKilledWithNormalAttack(unit);

    /// <summary>
    /// Units that carry a stun, even an inactive one, get null, so the effect is not spent twice on
    /// the same target. The others are ranked by health points, not by percentage.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) => ScoreTargets(
        caster, casterPosition,
        context => context.Target.HasEffect(State, EffectType.Stunned, onlyActive: false) ? null : context.Target.GetStat(StatType.Health, StatPart.Current),
        minUtility: 1, fromWholePosition: true);
}
