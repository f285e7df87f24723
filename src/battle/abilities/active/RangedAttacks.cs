/*
 * Gathers abilities that strike a chosen enemy and differ in what they add: more hits, more
 * targets, a stun, a push or a price in health. Each ExecuteBehaviour composes selectors, amounts
 * and strikes into one behaviour and hands it to Execute, or to ExecuteAtomic with a group type.
 * Selectors and formulas are descriptions that are resolved against the entities of the use, so a
 * later step can depend on what an earlier one did. Many classes also expose their amounts and
 * selectors publicly, often as averages, so that they can be read without executing the ability.
 */
namespace KalnBattle;

// Attacks on an enemy in range.

/// <summary>Hits the more often, the more often the caster was repaired; what the target does not live to see goes to others. Costs health.</summary>
public sealed class PokkaPokkaPokkaAbility() : AActiveAbility(new(TargetingOptions.DefaultAttackDamageOptions), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// With 3 basic hits, 2 repairs, 1 extra hit for each and a maximum of 4, the sum is 3 + 2 * 1
    /// = 5 and the result 4.
    /// </summary>
    public IAmountFormula GetNumHits() => DSL.Min(
        DSL.Sum(DSL.Direct(GetHits()), DSL.Multiply(DSL.TimesRepaired(DSL.Caster), Constant(Const.extraHits))), Constant(Const.maxNrOfHits));

    public IAmountFormula GetHitDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    /// <summary>
    /// Taken from maximum health, so the price does not fall as the caster gets hurt: 10 percent of
    /// 50 is 5, even at 20 current health.
    /// </summary>
    public IAmountFormula GetHealthToLose() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), Constant(Const.healthPct));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Only enemies that can be damaged and are in the caster's sight qualify for leftover
        // hits.
        var others = DSL.Damageable(DSL.Unobscured(DSL.Caster, DSL.SurroundingEnemies(DSL.Owner, Constant(Const.range_2), unique: true)));
        var left = DSL.NumLeftOverHits(DSL.Target, AbilityType);
        // Drawn once for the hits that each gets and once for how many get them, so a few may go astray.
        var shares = DSL.RandomAmountThatDivides(DSL.One, DSL.Min(left, DSL.Count(others)), left);
        // The condition keeps the division from running with no hits left or nobody to take them;
        // the amount is then zero. With 4 hits left and 3 others, 1 and 2 are the possible shares,
        // as 3 does not divide 4, and a draw of 2 gives 2 hits each. The cache lets the test below
        // and the strike use the same result.
        var hitsForEach = DSL.Cache(DSL.ConditionalAmount(
            DSL.AmountIsGreaterThanZero(left) & DSL.AmountIsGreaterThanZero(others), DSL.Divide(left, shares), DSL.Zero));
        // The target must be struck first, because the leftover hits are known only then. Health
        // is paid last, and only by a caster that is still alive.
        Execute(
            Strike(DSL.Target, GetHitDamage(abilityState), GetNumHits())
            & DSL.If(hitsForEach, Strike(DSL.PickRandomly(others, shares, includeTaunt: true), GetHitDamage(abilityState), hitsForEach))
            & DSL.If(
                DSL.IsAlive(DSL.Caster), DSL.ChangeStat(DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, GetHealthToLose())),
            entities);
    }

    /// <summary>
    /// Uses the same formulas as the execution, so the numbers in the text follow the caster's
    /// repairs and health.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        { AbilityLocaParamType.healthPctCurrent, GetHealthToLose().Calculate(entities) },
        { AbilityLocaParamType.nrOfHitsCurrent, GetNumHits().Calculate(entities) },
    };
}

/// <summary>Also hits the enemies next to the target, and may stun them all.</summary>
public sealed class DeathScreamAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.IfRangedCaster,
        TargetingRule.TargetIsEnemy | TargetingRule.CasterHasCompletedOneTurn | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Friends of the owner that stand next to the target are left out, so neither the second
    /// strike nor the stun reaches them.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true));

    /// <summary>
    /// The chance wraps a single effect on all targets together, so one roll decides for the whole
    /// group and not one for each enemy.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        & SecondStrike(GetAdjacentTargets(), abilityState)
        & DSL.Maybe(
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Target + GetAdjacentTargets(), DSL.TurnsFromRounds(1)), Constant(Const.stunChance)),
        entities);
}

/// <summary>Hits two more enemies around the caster.</summary>
public sealed class HarbingerOfDestructionAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    private const int AdditionalTargets = 2;

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <param name="random">Otherwise the first two.</param>
    public TargetsSelector GetAdditionalTargets(ITargetsSelector target, bool random)
    {
        // The main target is removed here so that it cannot be drawn again as an additional one.
        var enemies = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true) - target;
        var candidates = DSL.Damageable(DSL.Unobscured(DSL.Caster, enemies));
        // Pass false where the answer must be repeatable. The strike passes true, so the enemies
        // it hits may differ from the first two.
        return random ? DSL.PickRandomly(candidates, AdditionalTargets, includeTaunt: true) : DSL.First(candidates, AdditionalTargets);
    }

    /// <summary>
    /// Main and additional targets go into one strike with the same damage formula.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target + GetAdditionalTargets(DSL.Target, random: true), MinMaxDamage(abilityState)), entities);
}

/// <summary>Hits big targets more often.</summary>
public sealed class HellfireShellsAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // With 3 basic hits and 2 extra, a big target takes 5 and any other 3 + 0 = 3.
        var extraHits = DSL.ConditionalAmount(DSL.HasTrait(DSL.Target, UnitTrait.BigTarget), Constant(Const.extraHit), DSL.Zero);
        Execute(Strike(DSL.Target, MinMaxDamage(abilityState), DSL.Sum(DSL.Direct(GetHits()), extraHits)), entities);
    }
}

/// <summary>Also hits every enemy who was hurt by psychic powers this turn.</summary>
public sealed class BrimflareMissileRackAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Aims at ActiveTarget and not at Target, so that this one behaviour can serve for the
        // chosen enemy and for each marked one in turn.
        var strike = DSL.AbilityDamage(
            DSL.Caster, DSL.ActiveTarget, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), AbilityType);
        var enemies = DSL.Enemies(DSL.Caster, DSL.NonSteppableOrObjectUnits(DSL.AllAliveUnits()));
        // The condition is asked of each enemy as the ActiveTarget, and those that pass are kept.
        // Steppable units and objects were already dropped from the list.
        var marked = DSL.FromTrigger(enemies, DSL.HasTakenDamageOfDamageProfileThisTurn(DSL.ActiveTarget, DamageProfileType.Psychic));
        Execute(DSL.SortedAttackSeries(DSL.Caster, DSL.Target, strike, marked, strike), entities);
    }
}

/// <summary>
/// Tells the weapon its damage profile, then strikes, both within one atomic group.
/// </summary>
public sealed class IncendiaryShellsAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public int GetNumberOfHits() => GetHits();
    /// <summary>
    /// The flag is turned round on its way: random true means isPrediction false. Execution must
    /// therefore pass true.
    /// </summary>
    public IAmountFormula GetDamageRange(AbilityState abilityState, bool random) => MinMaxDamage(abilityState, isPrediction: !random);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.InformWeapon(GetDamageProfile(), isMelee: false) & Strike(DSL.Target, GetDamageRange(abilityState, random: true)),
        entities, GroupType.IncendiarySheels_AtomicGroup);
}

/// <summary>Also hits the target's friends next to it, and both more often when the caster has not moved.</summary>
public sealed class RenskethAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Hides the inherited GetHits, which gives a plain number. Calls inside this class get this
    /// formula, but a call through a variable of the base type still gets the inherited one. With 3
    /// normal hits and 1 extra, a caster that has moved hits 3 times and one that has not 4 times.
    /// </summary>
    public new IAmountFormula GetHits() => GetHitFormula(DSL, Constant(Const.nrOfHits), Constant(Const.extraHit));
    public IAmountFormula GetInitialDamageAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula GetSurroundingDamageAmount(AbilityState abilityState) => MinMaxDamage2Average(abilityState);

    /// <summary>
    /// A unit must pass both halves: it is within the caster's range, and it is a friend next to
    /// the target and an enemy of the caster.
    /// </summary>
    public TargetsSelector GetSurroundingUnits() =>
        DSL.SurroundingUnits(DSL.Caster, Constant(Const.range), unique: true, includeCenter: false)
        & DSL.Enemies(DSL.Caster, DSL.AdjacentFriends(DSL.Target, unique: true));

    /// <summary>A caster that has not moved hits more often.</summary>
    public static IAmountFormula GetHitFormula(DSLFactory dsl, IAmountFormula normalHits, IAmountFormula extraHits) =>
        dsl.If(dsl.HasFlag(dsl.Caster, UnitFlag.Moved), normalHits, dsl.Sum(normalHits, extraHits));

    /// <summary>
    /// Both strikes share the hit formula, but the neighbours have a damage range of their own.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState), GetHits(), DamageProfileType.HeavyRound)
        & Strike(GetSurroundingUnits(), MinMaxDamage2(abilityState), GetHits(), DamageProfileType.HeavyRound),
        entities, GroupType.Ability_AtomicGroup);
}

/// <summary>Throws the target back.</summary>
public sealed class MortisRoundAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>
    /// The number of hits is fixed at one here. The push follows the strike in the same atomic
    /// group.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState), DSL.One) + DSL.PushUnit(DSL.Caster, DSL.Target), entities, GroupType.MortisRound_AttackAndPush);
}

/// <summary>Hits that are left when the target dies go on to its neighbours, with more for every kill.</summary>
public sealed class MultiThreatEliminatorAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The hits to share out along the whole chain, not for each enemy.
    /// </summary>
    public const int NUM_HITS = 6;

    public IAmountFormula GetDefaultDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The neighbours are those of ActiveTarget, so they are looked up around the unit being
        // dealt with and not just around the first target. Being next to it is not enough: they
        // must also be in the caster's range and sight.
        var inRange = DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Constant(Const.range), unique: true);
        var others = DSL.Unobscured(DSL.Caster, inRange) & DSL.AdjacentUnits(DSL.ActiveTarget, unique: true);
        ExecuteAtomic(
            DSL.ChainLeftOverHitsAttackDamage(
                DSL.Caster, DSL.Target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfileOrDefault(DamageProfileType.None)), DSL.Direct(NUM_HITS),
                AbilityType, others, Constant(Const.extraHit)),
            entities, GroupType.MultiThreatEliminator_Attack);
    }
}

/// <summary>Also hits two units behind the target.</summary>
public sealed class PlasmaCannonAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Sets no limit on repeated use, whatever the count.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public int GetAttackHits() => GetHits();
    /// <summary>
    /// The caster's tiles are needed because they decide which side of the target counts as behind.
    /// </summary>
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    public int GetMaxSecondaryTargets() => 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The configured profile wins and Plasma is only the fallback. It is resolved once so that
        // both strikes carry the same one.
        var profile = GetDamageProfileOrDefault(DamageProfileType.Plasma);
        var behind = DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true);
        ExecuteAtomic(
            Strike(DSL.Target, GetDamageFormula(abilityState), profile: profile) & Strike(behind, GetDamageFormula(abilityState), profile: profile),
            entities, GroupType.Ability_AtomicGroup);
    }
}

/// <summary>Flies over obstacles, and also hits the enemies next to the target.</summary>
public sealed class PlasmaGrenadeAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Dead neighbours are left out, as are the owner's friends.
    /// </summary>
    public TargetsSelector GetOtherTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.Target, unique: true), onlyAlive: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage(abilityState);
        // The neighbours are struck after the target, with the same damage formula but with their
        // own number of hits from GetHits2.
        Execute(StrikeWithAbility(DSL.Target, damage) + StrikeWithAbility(GetOtherTargets(), damage, DSL.Direct(GetHits2())), entities);
    }
}

/// <summary>Up to four more waves of hits follow the first, each with a chance of its own.</summary>
public sealed class PsychicMaelstromAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Allows a use only while none has been counted yet.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public int GetNumHits() => GetHits();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>In percent.</summary>
    /// <param name="hitNumber">The wave, from 1.</param>
    public int GetRollChanceForHitNumber(int hitNumber) => hitNumber switch
    {
        1 => 100,
        2 => Config.GetNumberConstant(Const.chance),
        3 => Config.GetNumberConstant(Const.chance_2),
        4 => Config.GetNumberConstant(Const.chance_3),
        _ => Config.GetNumberConstant(Const.chance_4),
    };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The first wave is certain and the others add 1 or 0. They are rolled independently, so
        // the fourth can come when the third fails. With 2 hits a wave, and only the second and
        // fourth succeeding, the strike has 2 * (1 + 1 + 0 + 1 + 0) = 6 hits.
        var waves = DSL.Sum(DSL.One, Wave(2), Wave(3), Wave(4), Wave(5));
        ExecuteAtomic(
            StrikeWithAbility(DSL.Target, MinMaxDamage(abilityState), DSL.Multiply(DSL.Direct(GetHits()), waves)), entities,
            GroupType.PsychicMaelstrom_Attack);
    }

    /// <summary>
    /// Turns the roll into a number, 1 for success and 0 for failure, so that waves can be summed.
    /// </summary>
    private IAmountFormula Wave(int number) => DSL.TriggerBoolNumber(DSL.Maybe(GetRollChanceForHitNumber(number)));
}
