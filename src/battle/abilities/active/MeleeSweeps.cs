/*
 * Defines melee abilities, most of which reach units beyond the chosen target. Each class hands
 * its targeting options and attack type to the base class and overrides ExecuteBehaviour, which
 * joins DSL behaviours and passes them to Execute or ExecuteAtomic with the entities. Selectors
 * and amounts are mostly formulas that are resolved later against the entities. Where a value must
 * hold still during the attack, it is fixed beforehand with DSL.Get, DSL.Cache or DrawnOnce. The
 * classes share no state.
 */
namespace KalnBattle;

// Attacks on an enemy next to the caster that reach others, too.

/// <summary>Also hits the target's friends next to it. Hurts more where the target burns.</summary>
public sealed class BladeOfOstrevanAbility() : AActiveAbility(
    new(false, TargetingRange.CustomRange(2), RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The friends are those of the target, so for an enemy target these are further enemies of the
    /// caster. A unit may touch several of the target's tiles, hence unique.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentFriends(DSL.Target, DSL.TargetTiles, unique: true);

    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction)
    {
        // ActiveTarget stands for the tile being checked. The tiles are asked for fire, not the
        // unit, and one burning tile is enough for the full bonus.
        var isBurning = DSL.Any(DSL.TargetTiles, DSL.HasEffect(DSL.ActiveTarget, EffectType.Fire));
        return DSL.Sum(MinMaxDamage(abilityState, isPrediction), DSL.ConditionalAmount(isBurning, Variable(Var.extraDmg, abilityState), DSL.Zero));
    }

    /// <summary>
    /// Target and neighbours form one selector, so a single strike with one damage formula covers
    /// them all.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(Strike(DSL.Target + GetAdjacentTargets(), GetDamage(abilityState, isPrediction: false)), entities);
}

/// <summary>Hits the more often, the more often the caster was attacked. Hits that are left when the target dies go on to others.</summary>
public sealed class BloodyFuryAbility() : AActiveAbility(new(TargetingOptions.BremMeleeAttackOptions), AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetNumTotalHits() => DSL.Sum(DSL.Direct(GetHits()), GetNumExtraHits());

    /// <summary>
    /// The extra hits grow with the attacks on the caster, but only up to the room left below
    /// maxNrOfHits. With 2 base hits, extraHit 1 and a maximum of 5, one attack gives min(1, 3) = 1
    /// and a total of 3, while four attacks give min(4, 3) = 3 and a total of 5.
    /// </summary>
    public IAmountFormula GetNumExtraHits() => DSL.Min(
        DSL.Multiply(Constant(Const.extraHit), DSL.TotalTimesAttacked(DSL.Owner)), DSL.Difference(Constant(Const.maxNrOfHits), DSL.Direct(GetHits())));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Drawn before anything is built on it, so that sorting the other enemies and the attack
        // itself use the same number.
        var damage = DrawnOnce(MinMaxDamage(abilityState), entities);
        var profile = DSL.Direct(GetDamageProfile());
        // The heirs of leftover hits, ordered by the damage that one hit is predicted to do. The
        // target is taken out because the chain already begins with it.
        var others = DSL.SortTargetsByDamagePredictionSelector(
            DSL.Owner, DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true) - DSL.Target), DSL.Direct(AbilityType), damage, DSL.One, profile);
        Execute(DSL.ChainLeftOverHitsAttackDamage(DSL.Owner, DSL.Target, damage, profile, GetNumTotalHits(), AbilityType, others), entities);
    }

    /// <summary>
    /// Resolves the same formula that the attack uses, so the number shown follows the attacks on
    /// the caster so far.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfHitsCurrent, GetNumTotalHits().Calculate(entities) } };
}

/// <summary>Also attacks one more enemy next to the caster.</summary>
public sealed class BringerOfDespairAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public ITargetsSelector GetValidBonusTargets() => DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, DSL.CasterTile, unique: true)) - DSL.Target;
    public int GetHitsToMainTarget() => GetHits();
    public int GetHitsToBonusTarget() => GetHits2();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    /// <summary>
    /// Hides the base method instead of overriding it, so a call through the base type still runs
    /// the base version. The config must name a damage profile: there is no fallback, and reading
    /// Value of a missing one throws.
    /// </summary>
    public new DamageProfileType GetDamageProfile() => Config.GetDamageProfile()!.Value;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // With no other damageable enemy next to the caster there is nothing to pick from, and
        // only the main target is left to strike.
        var bonusTarget = DSL.PickRandomly(GetValidBonusTargets(), 1, includeTaunt: true);
        // The bonus strike passes its own number of hits from GetHits2(), while the main strike
        // leaves the number to the default of Strike. Each has its own damage formula, so the two
        // need not do equal damage.
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState), profile: GetDamageProfile())
            & Strike(bonusTarget, MinMaxDamage(abilityState), DSL.Direct(GetHitsToBonusTarget()), GetDamageProfile()),
            entities, GroupType.BringerOfDespair_Attacks);
    }
}

/// <summary>The caster's regular attacks hit more often for two rounds.</summary>
public sealed class CordClawAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The effect goes on the caster, not on the target. Its duration counts in turns, so the two
    /// rounds are converted; a bare 2 would mean two turns.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        + DSL.AddEffect(EffectType.CordClaw_AdditionHits, AbilityStateReference, DSL.Owner, DSL.TurnsFromRounds(2)),
        entities);
}

/// <summary>Holds the target fast, and pushes away and hurts the enemies next to both.</summary>
public sealed class CrushingClawsAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    private TargetsSelector NextToTarget => DSL.AdjacentFriends(DSL.Target, DSL.TargetTiles, unique: true);

    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();

    /// <summary>The enemies next to either, more than are hit.</summary>
    public ITargetsSelector GetAdjacentDamageTargetsUnits() =>
        DSL.Units((DSL.AdjacentEnemies(DSL.Caster, unique: true) - DSL.Target) + NextToTarget, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Only units next to both the caster and the target stay, and objects are dropped. If A
        // touches just the caster, B touches both and C touches just the target, then B alone is
        // pushed and hit, whereas GetAdjacentDamageTargetsUnits yields all three.
        var others = DSL.UnitsWithoutTrait(DSL.AdjacentEnemies(DSL.Caster, unique: true) & (NextToTarget - DSL.Target), UnitTrait.Object);
        // The target is taunted, pinned and struck before its neighbours are moved. For each
        // neighbour the push comes before the pin, and IsAlive is asked again ahead of each later
        // step, so a unit that does not outlive the push is neither pinned nor struck.
        ExecuteAtomic(
            AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, DSL.Target, DSL.TurnsFromRounds(1))
            + Pin(DSL.Target)
            + Strike(DSL.Target, MinMaxDamage(abilityState))
            + DSL.Foreach(others, unit =>
                DSL.PushUnit(DSL.Caster, unit) + DSL.If(DSL.IsAlive(unit), Pin(unit)) + DSL.If(DSL.IsAlive(unit), SecondStrike(unit, abilityState))),
            entities, GroupType.Ability_AtomicGroup);
    }

    /// <summary>
    /// Names no duration, unlike the taunt above with its one round, so the default of AddEffect
    /// applies.
    /// </summary>
    private AbilityBehaviour Pin(ITargetsSelector unit) => DSL.AddEffect(EffectType.Pinned, AbilityStateReference, unit);
}

/// <summary>Hits all enemies around the caster.</summary>
public sealed class ScytheOfDustAbility() : AActiveAbility(TargetingOptions.SelfCastIfEnemyAdjacentOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetTargetsSelector() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true);
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The enemies are resolved to a fixed list here, so deaths or moves during the strike do
        // not change who belongs to it.
        var targets = DSL.Get(GetTargetsSelector().SelectUniqueUnits(entities));
        ExecuteAtomic(Strike(targets, GetDamage(abilityState, isPrediction: false)), entities, GroupType.DamageChain);
    }
}

/// <summary>Also hits the enemies next to both. Summoned units are hit twice as often.</summary>
public sealed class ReapingTalonsAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// A unit must touch both the caster and the target to be in the intersection. DSL.Enemies then
    /// drops the caster's own friends who stand there.
    /// </summary>
    public TargetsSelector GetAdjacentTargets() =>
        DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.CasterTile, unique: true) & DSL.AdjacentUnits(DSL.Target, unique: true));

    public IAmountFormula GetHitsMain() => GetHitsFormula(GetHits());
    public IAmountFormula GetHitsAdjacent() => GetHitsFormula(GetHits2());
    public IAmountFormula GetAverageDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    private IAmountFormula GetRandomDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    /// <summary>
    /// The trait is asked of ActiveTarget, so the number is settled for each struck unit by itself.
    /// With 3 base hits, a summoned unit takes 6 and another unit in the same sweep takes 3.
    /// </summary>
    private IAmountFormula GetHitsFormula(int baseHits) => DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Summon), 2 * baseHits, baseHits);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, GetRandomDamage(abilityState), GetHitsMain()) & Strike(GetAdjacentTargets(), GetRandomDamage(abilityState), GetHitsAdjacent()),
        entities, GroupType.ReapingTalons_AtomicGroup);
}

/// <summary>Goes on from enemy to enemy, and never back.</summary>
public sealed class SilentDeathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Who appears on the way is spared.
        var enemies = DSL.Get(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()).Select(entities));
        // Each step offers the neighbours of the unit struck last, limited to the enemies listed
        // above. If A touches B and B touches C, the chain goes from A to B, and is then offered A
        // and C. The lambda does not remove A itself; the chain passes it over, as no option for
        // repeated targets is given. It ends after nrOfTargets units, or sooner when nobody is
        // left.
        var chain = DSL.ChainAttackDamage(
            DSL.Target, struck => DSL.AdjacentUnits(DSL.Last(struck), unique: true) & enemies, Constant(Const.nrOfTargets), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.None), DSL.Direct(GetHits()), AbilityType);
        Execute(DSL.Group(chain, DSL.None(), GroupType.DamageChain), entities);
    }
}

/// <summary>Two regular attacks.</summary>
public sealed class StormOfFlensingBladesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The first attack must not end the turn, or the second could not follow. Only the second
    /// leaves the flag unset, and so closes the turn for both.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AtomicGroup(GroupType.StormOfFlensingBlades_Attacks, UseNormalAttack(skipEndTurn: true) + UseNormalAttack(skipEndTurn: false)), entities);

    /// <summary>
    /// The atomic check is skipped for both attacks, which already run inside the atomic group of
    /// the caller.
    /// </summary>
    private AbilityBehaviour UseNormalAttack(bool skipEndTurn) =>
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = skipEndTurn, SkipAtomicCheck = true });
}

/// <summary>A charge is a sure crit; otherwise it hits all enemies around the caster.</summary>
public sealed class TacticalPrecisionAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public AbilityTrigger GetIsChargingTrigger() => DSL.IsCharging(DSL.Caster, DSL.Target);

    public IAmountFormula GetChargingAttackDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    /// <summary>
    /// The profile named here is only the fallback for a config without one.
    /// </summary>
    public DamageProfileType GetChargingAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Hurlex);
    public int GetChargingAttackHits() => GetHits();

    public TargetsSelector GetNonChargingAttackTargets() => DSL.AdjacentEnemies(DSL.Caster, unique: true);
    /// <summary>
    /// The sweep reads the second set of config values for damage, hits and profile, and the charge
    /// reads the first. Changing one set leaves the other attack alone.
    /// </summary>
    public IAmountFormula GetNonChargingAttackDamage(AbilityState abilityState) => MinMaxDamage2(abilityState);
    public int GetNonChargingAttackHits() => GetHits2();
    public DamageProfileType GetNonChargingAttackDamageProfile() => GetDamageProfile2OrDefault(DamageProfileType.Chain);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The attack itself must not change the answer.
        var isCharging = DSL.Cache(GetIsChargingTrigger());
        // The bonus must surround the strike: added before it, and removed after it by the same
        // variable, or the caster would keep it. With 50 critical damage and a bonus of 30, the
        // strike runs at 80 and the stat returns to 50. The forced crit makes sure that the bonus
        // counts.
        var charge = ChangeCriticalDamage(ChangeStatMode.Add, abilityState)
            & Strike(DSL.Target, GetChargingAttackDamage(abilityState), profile: GetChargingAttackDamageProfile(), options: new() { ForceCrit = true })
            & ChangeCriticalDamage(ChangeStatMode.Remove, abilityState);
        var sweep = Strike(
            GetNonChargingAttackTargets(), GetNonChargingAttackDamage(abilityState), DSL.Direct(GetNonChargingAttackHits()),
            GetNonChargingAttackDamageProfile());
        // The tag and the branch read the same cached answer, so what is reported matches the
        // attack that is carried out.
        ExecuteAtomic(DSL.Inform(TagKey.Is_Charging, isCharging) & DSL.If(isCharging, charge, sweep), entities, GroupType.Ability_AtomicGroup);
    }

    private AbilityBehaviour ChangeCriticalDamage(ChangeStatMode mode, AbilityState abilityState) => DSL.ChangeStat(
        DSL.Owner, new(StatType.CriticalDamage, StatPart.Current), mode, Variable(Var.extraCritDmg, abilityState), isHiddenModification: true);
}

/// <summary>Hits all enemies around the caster, summoned ones with sure crits.</summary>
public sealed class UnparalleledFerocityAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.Others)
{
    public TargetsSelector GetTargets() => DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTiles, unique: true);

    /// <summary>
    /// Each enemy gets a strike of its own, because ForceCrit is an option of a whole strike and
    /// could not differ between targets within one.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Foreach(GetTargets(), unit => DSL.If(
            DSL.HasTrait(unit, UnitTrait.Summon), GetDamageBehavior(abilityState, unit, forceCrit: true), GetDamageBehavior(abilityState, unit, forceCrit: false))),
        entities);

    private AbilityBehaviour GetDamageBehavior(AbilityState abilityState, ITargetsSelector target, bool forceCrit) =>
        Strike(target, MinMaxDamage(abilityState), options: new() { ForceCrit = forceCrit });
}

/// <summary>Stuns two enemies, and protects the caster for some rounds.</summary>
public sealed class PellenorSplendoraAbility() : AActiveAbility(
    new(TargetingOptions.BremMeleeAttackOptions, TargetingRule.TargetIsNotAnObject), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The number of earlier uses is ignored, so it does not rule out another one.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var others = DSL.NormalUnits(DSL.AdjacentEnemies(DSL.Caster, unique: true)) - DSL.Target;
        // Takes the best of the others by damage utility. The choice is cached because the strike
        // and the stun below must meet the same unit, although the damage in between could change
        // the order. Without a second enemy it is empty.
        var second = DSL.Cache(DSL.First(DSL.SortUnitsByDamageUtility(others, MinMaxDamage(abilityState)), 1), matchAbilityEntities: false);
        // Both strikes come before the stun, which covers the two targets together. The damage
        // reduction goes on the caster and lasts nrOfRounds, converted to turns.
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState))
            & Strike(second, MinMaxDamage(abilityState))
            & AddEffect(EffectType.Stunned, DSL.Target + second)
            & AddEffect(EffectType.PellenorSplendora_DmgReduction, DSL.Caster, DSL.TurnsFromRounds(Constant(Const.nrOfRounds))),
            entities, GroupType.Ability_AtomicGroup);
    }
}
