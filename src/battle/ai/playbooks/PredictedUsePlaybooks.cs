/*
 * Forecasts what using an ability on a target would bring about, with one class for each ability.
 * The classes fill in hooks of ComparablePlaybook: the Make...Predictions methods return probable
 * damage, healing, repair or tile effects, CalculateCustomUtility supplies worth that those events
 * do not express, and ShouldEvaluate and ShouldExecute hold a use back. Targets and amounts come
 * from the Ability object, and the inherited generators and Query turn them into predictions for
 * the caster position under evaluation. Only the repair playbook keeps results in fields between
 * calls, so its caches have to be reset before a new search.
 */
using KalnCore;

namespace KalnBattle.AI;

// Abilities of the earlier roster whose use is predicted.

/// <summary>Repairs friends, and takes the strongest enemy that can strike apart as soon as it can.</summary>
public sealed class BattleTinkererRepairPlaybook()
    : ComparablePlaybook<BattleTinkererRepairAbility>(ActiveAbilityType.BattleTinkererRepair, UseWhen.Positive)
{
    /// <summary>
    /// Kept apart from HighestAttackEnemy because a search may find nobody; a null result alone
    /// would start the search again for each enemy scored.
    /// </summary>
    private bool _didSearch;

    /// <summary>Found once for each search of the unit.</summary>
    public IEntity? HighestAttackEnemy { get; private set; }

    /// <summary>
    /// The cached enemy is not tied to a caster or a state, so without this reset a later search
    /// would score targets by an outdated answer.
    /// </summary>
    public override void ResetCaches()
    {
        base.ResetCaches();
        _didSearch = false;
        HighestAttackEnemy = null;
    }

    /// <summary>
    /// Friends get nothing here, as their worth comes from the repair prediction. Among enemies
    /// only the one found by the search gets TAKE; if it found none, they all get 0.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        if (target.IsFriend(caster, State)) return 0;
        // The first enemy scored triggers the search, and the possibleTargets of that call decide
        // the answer for later calls until the reset.
        if (!_didSearch) FindHighestAttackEnemyWithTarget(caster, possibleTargets);
        return target.Equals(HighestAttackEnemy) ? BaseUtility.TAKE : 0;
    }

    protected override OrderedDictionary<IEntity, RepairPredictionResult> MakeRepairPredictions(
        IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState)
    {
        // Averaged with both caster and target in the context, so that an amount depending on
        // either is resolved for this pair.
        int amount = Ability.RepairAmount().CalculateAverage(new AbilityEntities(caster: caster, target: target));
        return new() { { target, Query.GetRepairPrediction(caster, new UnitPosition(casterTile), target, amount, HealScope.Unit) } };
    }

    /// <summary>
    /// Finds the answer in one pass and leaves it in HighestAttackEnemy, which stays null if no
    /// enemy has both a positive attack and something to hit.
    /// </summary>
    private void FindHighestAttackEnemyWithTarget(IEntity caster, IReadOnlyList<IEntity> possibleTargets)
    {
        int highest = 0;
        foreach (var unit in possibleTargets)
        {
            // The first among equals wins, since an equal attack is skipped: with 3, 5 and 5 the
            // second unit stays. Starting from 0 also rules out units without attack. The variable
            // attack is set whenever the line is passed, because the friend test must then have
            // been false.
            if (unit.IsFriend(caster, State) || unit.GetStat(StatType.Attack, StatPart.Current) is var attack && attack <= highest) continue;
            // Looked up only for units that would take the lead. It must come before highest is
            // raised: an enemy with attack 9 and no targets would otherwise shut out one with
            // attack 4 that can strike.
            if (GetAllNormalAttackTargets(unit).AllTargets.Count == 0) continue;
            highest = attack;
            HighestAttackEnemy = unit;
        }
        // Set even when nobody was found, so that an empty result is remembered too.
        _didSearch = true;
    }
}

/// <summary>Leaps from one enemy to the next. The more there are, the better it is to kill the first.</summary>
public sealed class DanceOfDaggersPlaybook() : ComparablePlaybook<DanceOfDaggersAbility>(ActiveAbilityType.DanceOfDaggers, UseWhen.Positive)
{
    /// <summary>
    /// Applies when the configuration has no ChainLengthMultiplier.
    /// </summary>
    private const int DefaultMultiplier = 10;

    /// <summary>
    /// Adds a condition to the inherited test: a chain length of 1 is not enough, however good the
    /// attack itself is.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        base.ShouldExecute(caster, casterPosition, target, attackHealUtility) && GetChainLength(target) > 1;

    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        var weights = UtilitiesDatabase.GetUtilityConfig(UtilityType.DanceOfDaggers, UtilityConfigCollectionType.Default);
        int multiplier = weights.TryGetValue("ChainLengthMultiplier", out int configured) ? configured : DefaultMultiplier;
        int damage = Ability.AttackAmount(abilityState).CalculateAverage();
        // The bonus depends on a kill with average damage. A chain length of 3 and the default
        // multiplier give 30; a target that survives gives 0, leaving only the predicted damage to
        // speak for the use.
        return Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, damage).WillBeKill ? GetChainLength(target) * multiplier : 0;
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, Ability.AttackAmount(abilityState));

    /// <summary>
    /// Shared by the gate and the bonus, so both judge by the same chain.
    /// </summary>
    private int GetChainLength(IEntity target) => Query.GetChainedUnits(target, onlyFriends: true).Count;
}

/// <summary>Some of the tiles around the target are hit as well.</summary>
public sealed class BombardmentPlaybook() : ComparablePlaybook<BombardmentAbility>(ActiveAbilityType.Bombardment, UseWhen.Worthwhile)
{
    /// <summary>
    /// Fixed divisors that turn the average number of tiles hit in a circle into a chance for each
    /// tile.
    /// </summary>
    private const int InnerCircleTiles = 6, OuterCircleTiles = 12;

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The target tile is certain to be hit. If an average of 3 inner tiles were hit, each
        // would get 3 / 6 = 0.5. The cast to Fix64 has to precede the division, as whole numbers
        // would give 0.
        return
        [
            .. On(Ability.TargetTile, Fix64.One),
            .. On(Ability.AllInnerCircleTiles, (Fix64)Ability.InnerCircleTargetAmount.CalculateAverage() / InnerCircleTiles),
            .. On(Ability.AllOuterCircleTiles, (Fix64)Ability.OuterCircleTargetAmount.CalculateAverage() / OuterCircleTiles),
        ];

        // The damage is the same for the centre and both circles; only the probability differs.
        List<ProbableDamageEvent> On(TargetsSelector tiles, Fix64 probability) =>
            GenerateAttackPredictions(caster, casterPosition, target, tiles, Ability.DamageAmount(abilityState), probability);
    }
}

/// <summary>Counts the blades that strike when the caster dies, as if it had them.</summary>
public sealed class ForHonorPlaybook() : ComparablePlaybook<ForHonorAbility>(ActiveAbilityType.ForHonor, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // The blades belong to another, triggered ability, so they are fetched from the database.
        // First throws if it is not there.
        var blades = AbilitiesDatabase.GetTriggered(TriggeredAbilityType.SpiritBlades).OfType<SpiritBladesAbility>().First();
        // Uses the caster's own state of the blades if it has one, and otherwise a new one, so
        // that the second group of events below can be computed for any caster.
        var bladesState = caster.GetAbilityState(TriggeredAbilityType.SpiritBlades) ?? new AbilityState(1);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.DamageAmount(abilityState))),
            .. GenerateAttackPredictions(caster, casterPosition, target, blades.RandomAdjacentEnemies(DSL), DSL.Direct(blades.AttackDamage(bladesState))),
        ];
    }
}

/// <summary>The more wounded it is, the likelier.</summary>
public sealed class BarkBlastPlaybook() : ComparablePlaybook<BarkBlastAbility>(ActiveAbilityType.BarkBlast, UseWhen.Worthwhile)
{
    /// <summary>
    /// The argument is 100 minus the health percentage: 70 for a unit at 30 percent, 0 at full
    /// health. The kill check comes first, so no random number is drawn when it already rules the
    /// blast out. Because of the draw, two calls for the same unit can differ.
    /// </summary>
    public override bool ShouldEvaluate(IEntity unit) =>
        !EnemyMightBeKilledWithNormalAttack(unit) && Random.NextBool(100 - unit.GetStat(StatType.Health, StatPart.CurrentPct));

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.GetDamageAmount(caster, abilityState)));
}

public sealed class BarrelOfBrewPlaybook() : ComparablePlaybook<BarrelOfBrewAbility>(ActiveAbilityType.BarrelOfBrew, UseWhen.Worthwhile)
{
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Generated once, so that the selectors and damages of both groups come from the same
        // result.
        var barrel = Ability.GenerateTargetsAndDmg(abilityState);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, barrel.Target, barrel.TargetDmg),
            .. GenerateAttackPredictions(caster, casterPosition, target, barrel.AdjacentDmgTargets, barrel.AdjacentDmg),
        ];
    }
}

public sealed class DiveBombingPlaybook() : ComparablePlaybook<DiveBombingAbility>(ActiveAbilityType.DiveBombing, UseWhen.Worthwhile)
{
    /// <summary>
    /// The damage is reduced to its average first, so the prediction sees one fixed number instead
    /// of a spread.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.GetDamage(abilityState).CalculateAverage()));
}

/// <summary>Leaves a fire on the target's tile.</summary>
public sealed class FireBreathPlaybook() : ComparablePlaybook<FireBreathAbility>(ActiveAbilityType.FireBreath, UseWhen.Worthwhile)
{
    /// <summary>
    /// The target and those beside it have their own selector and damage, each pair taken from the
    /// ability together, and the two lists are joined.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        var (targets, damage) = Ability.TargetAndDamage(abilityState);
        var (others, othersDamage) = Ability.AdjacentTargetsAndDamage(abilityState);
        return
        [
            .. GenerateAttackPredictions(caster, casterPosition, target, targets, damage),
            .. GenerateAttackPredictions(caster, casterPosition, target, others, othersDamage),
        ];
    }

    /// <summary>
    /// Fire is predicted on the main tile only, even if the target covers several. The
    /// null-forgiving operator checks nothing at run time, so the target must be on the board.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        [new(target.GetMainTile(State)!, EffectType.Fire)];
}

public sealed class HitAndRunPlaybook() : ComparablePlaybook<HitAndRunAbility>(ActiveAbilityType.HitAndRun, UseWhen.Positive)
{
    /// <summary>
    /// The same for each target, so it favours the ability as such, while the choice between
    /// targets rests on the damage prediction.
    /// </summary>
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets) => 10;

    /// <summary>
    /// The strike is forecast as a normal attack, without any damage figure from the ability.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetNormalAttackPrediction(caster, target, casterPosition))];
}

/// <summary>Draws strength and health from the ice around it.</summary>
public sealed class IceAssemblyPlaybook() : ComparablePlaybook<IceAssemblyAbility>(ActiveAbilityType.IceAssembly, UseWhen.Worthwhile)
{
    protected override Fix64 CalculateCustomUtility(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState, IReadOnlyList<IEntity> possibleTargets)
    {
        // The caster tile is that of the position under evaluation, so the ice is counted from
        // there and not from where the unit stands now.
        int healed = Ability.HealthAmount(abilityState, DSL.Count(Ability.IceTilesInRange()))
            .CalculateAverage(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        // Healing as a percentage of maximum health, with the fraction cut off: 5 of 20 gives 25,
        // and 1 of 3 gives 33.
        return (int)((Fix64)healed / caster.GetStat(StatType.Health, StatPart.Maximum) * 100);
    }

    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateAttackPredictions(
        caster, casterPosition, target, DSL.Target, Ability.AttackAmount(abilityState, DSL.Count(Ability.IceTilesInRange()), random: false));
}

/// <summary>What the target loses goes to the caster's skeletons.</summary>
public sealed class LifeStealPlaybook() : ComparablePlaybook<LifeStealAbility>(ActiveAbilityType.LifeSteal, UseWhen.Worthwhile)
{
    /// <summary>
    /// Must use the same HpToSteal amount as the heal prediction below, since both describe one
    /// transfer of health.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) => GenerateStealHealthDamagePredictions(
        caster, casterPosition.MainTile, target, DSL.Target, DSL.Direct(Ability.HpToSteal(abilityState)));

    /// <summary>
    /// Needs both ends of the transfer: DSL.Target is the source of the health, and the list of
    /// selectors holds the receivers.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateStealHealthHealPredictions(
            caster, casterTile, target, DSL.Target, [Ability.FriendlySkeletons()], DSL.Direct(Ability.HpToSteal(abilityState)));
}

/// <summary>Heals friends and burns dark enemies.</summary>
public sealed class MassHealPlaybook() : ComparablePlaybook<MassHealAbility>(ActiveAbilityType.MassHeal, UseWhen.Worthwhile)
{
    /// <summary>
    /// Damage and healing each have their own selector and amount, so a change to one has to be
    /// considered for the other.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, Ability.AttackTargets(), Ability.DmgAmount(abilityState));

    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, Ability.HealTargets(), Ability.HealAmount(abilityState));
}

public sealed class MegaShooterMayhemPlaybook() : ComparablePlaybook<MegaShooterMayhemAbility>(ActiveAbilityType.MegaShooterMayhem, UseWhen.Worthwhile)
{
    /// <summary>
    /// Both damages depend on the caster as well as the ability state, and are averaged separately
    /// for the target and its neighbours.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, DSL.Direct(Ability.TargetDamage(caster, abilityState).CalculateAverage())),
        .. GenerateAttackPredictions(
            caster, casterPosition, target, Ability.AdjacentTargets(), DSL.Direct(Ability.AdjacentTargetsDamage(caster, abilityState).CalculateAverage())),
    ];
}

public sealed class ParthianArrowAttackPlaybook() : ComparablePlaybook<ParthianArrowAttackAbility>(ActiveAbilityType.ParthianArrowAttack)
{
    /// <summary>
    /// DSL.Entity ties the selector to this very unit instead of looking the target up in the
    /// context.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        GenerateAttackPredictions(caster, casterPosition, target, DSL.Entity(target), Ability.AttackAmount(abilityState));
}

/// <summary>Hurts all around the target but blue friends, whom it heals, and leaves ice.</summary>
public sealed class RainOfIcePlaybook() : ComparablePlaybook<RainOfIceAbility>(ActiveAbilityType.RainOfIce, UseWhen.Worthwhile)
{
    /// <summary>
    /// The target has its own damage. The units in range are then split by UnitsToDamage here and
    /// by UnitsToHeal in the heal prediction, so the two filters have to stay in step.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
    [
        .. GenerateAttackPredictions(caster, casterPosition, target, DSL.Target, Ability.Damage(abilityState)),
        .. GenerateAttackPredictions(
            caster, casterPosition, target, Ability.UnitsToDamage(Ability.UnitsInRange()), Ability.AdjacentDamage(abilityState)),
    ];

    /// <summary>
    /// The healing amount is AdjacentDamage on purpose of the calculation: friends gain by the same
    /// figure that others in range lose.
    /// </summary>
    protected override List<ProbableHealEvent> MakeHealPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        GenerateHealPredictions(caster, casterTile, target, Ability.UnitsToHeal(Ability.UnitsInRange()), Ability.AdjacentDamage(abilityState));

    /// <summary>
    /// Starts from all tiles of the target, so a unit that covers several is taken into account as
    /// a whole.
    /// </summary>
    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        Ability.IceTiles().SelectTiles(new AbilityEntities(targetTiles: target.GetTiles(State)))
            .ConvertAll(static tile => new ProbableEffectEvent(tile, EffectType.Ice));
}

/// <summary>The claws may carry on into those beside the caster.</summary>
public sealed class RazorClawsPlaybook() : ComparablePlaybook<RazorClawsAbility>(ActiveAbilityType.RazorClaws, UseWhen.Worthwhile)
{
    /// <summary>
    /// Strikes the target first, then tries the damage it would suffer on those beside the caster,
    /// and derives one shared probability for them from the number of kills.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        // Without a prediction for the target there is no damage to carry on, so nothing is
        // predicted at all.
        if (Strike(target, Ability.Damage(abilityState)) is not [var main, ..]) return [];
        int kills = main.DamagePrediction.WillBeKill ? 1 : 0;
        var neighbours = Ability.AdjacentEnemies().SelectUniqueUnits(new AbilityEntities(caster: caster, target: target, casterTile: casterPosition.MainTile));
        List<ProbableDamageEvent> strikes = [];
        foreach (var neighbour in neighbours)
        {
            // Neighbours are struck with the average health loss of the target. One without a
            // prediction is left out of the list but still counts in the divisor below.
            if (Strike(neighbour, main.DamagePrediction.HealthDamage.Avg) is not [var strike, ..]) continue;
            if (strike.DamagePrediction.WillBeKill) kills++;
            strikes.Add(strike);
        }
        // The share of deaths among the target and its neighbours. If the target and one of two
        // neighbours would die, it is 2 / 3; without kills it is 0. The added 1 stands for the
        // target and also prevents a division by zero.
        var probability = (Fix64)kills / (neighbours.Count + 1);
        // The neighbours' events are rebuilt because their probability is known only after the
        // loop. The target's event keeps its own.
        return [.. strikes.Select(strike => new ProbableDamageEvent(strike.Target, strike.DamagePrediction, probability, strike.Weight)), main];

        // DSL.Target means the unit passed in, so the same function serves the target and the
        // neighbours.
        List<ProbableDamageEvent> Strike(IEntity unit, int damage) =>
            GenerateAttackPredictions(caster, casterPosition, unit, DSL.Target, DSL.Direct(damage), bypassArmor: true);
    }
}

/// <summary>Each rocket flies at any enemy in range. Several may hit the same.</summary>
public sealed class RocketBarragePlaybook() : ComparablePlaybook<RocketBarrageAbility>(ActiveAbilityType.RocketBarrage)
{
    /// <summary>
    /// Replaces the inherited test instead of adding to it: reaching the threshold exactly is
    /// enough.
    /// </summary>
    protected override bool ShouldExecute(IEntity caster, UnitPosition casterPosition, IEntity target, Fix64 attackHealUtility) =>
        attackHealUtility >= DEFAULT_USE_ABILITY_UTILITY_THRESHOLD;

    /// <summary>
    /// The given target plays no part: the events cover all enemies in range of the position,
    /// whichever one is asked about.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState)
    {
        int rockets = caster.GetAbilityStatModification(Const.nrOfProjectiles);
        var enemies = Ability.GetPotentialTargets().SelectUniqueUnits(new AbilityEntities(caster: caster, casterTile: casterPosition.MainTile));
        var damage = Ability.GetDamage(abilityState);
        List<ProbableDamageEvent> events = [];
        foreach (var enemy in enemies)
        {
            var probability = Fix64.One;
            // With no rockets the loop adds nothing, and with no enemies it is not reached, so the
            // division below never has a zero divisor.
            for (int hits = 1; hits <= rockets; hits++)
            {
                // Divided before use, so one hit already has the chance 1 / enemies. With 2
                // enemies and 3 rockets each enemy gets 1/2 for single, 1/4 for double and 1/8 for
                // triple damage.
                probability /= enemies.Count;
                events.AddRange(GenerateAttackPredictions(caster, casterPosition, enemy, DSL.Target, DSL.Multiply(damage, DSL.Get(hits)), probability));
            }
        }
        return events;
    }
}

/// <summary>Leaves webs around the target.</summary>
public sealed class WebChuckPlaybook() : ComparablePlaybook<WebChuckAbility>(ActiveAbilityType.WebChuck, UseWhen.Worthwhile)
{
    /// <summary>
    /// Only the target is hurt; the tiles around it matter through the effect prediction alone.
    /// </summary>
    protected override List<ProbableDamageEvent> MakeDamagePredictions(
        IEntity caster, UnitPosition casterPosition, IEntity target, AbilityState abilityState) =>
        [new(target, Query.GetAttackPrediction(caster, target, casterPosition, ActiveAbilityType, Ability.DamageAmount(abilityState).CalculateAverage()))];

    protected override List<ProbableEffectEvent> MakeEffectPredictions(IEntity caster, IEntity? casterTile, IEntity target, AbilityState abilityState) =>
        Ability.GetSpiderWebTilesSelector().SelectTiles(new AbilityEntities(caster: caster, target: target))
            .ConvertAll(static tile => new ProbableEffectEvent(tile, EffectType.SpiderWeb));
}
