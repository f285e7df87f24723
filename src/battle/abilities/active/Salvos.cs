/*
 * Builds attacks that do more than strike a single target: they scatter, splash, leap on, leave
 * effects or heal. A class gives its targeting rules to the base constructor, and its
 * ExecuteBehaviour joins strikes and effects into one behaviour for Execute or ExecuteAtomic. The
 * getters keep targets, hits and amounts apart from the execution, and some offer averages or
 * predictions instead of a drawn amount. The order of the joined steps matters where one step
 * reads what another has changed, and caches keep a random or changing choice the same for several
 * steps.
 */
namespace KalnBattle;

// Missiles, bombs and spells that hit more than their target.

/// <summary>A volley whose shells scatter; with every turn of the caster one more is sure to hit.</summary>
public sealed class BasiliskBarrageAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The barrage can be fired once; a count of 1 already closes it.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public ITargetsSelector GetPossibleTargetTileGuaranteed() => DSL.TargetTiles;
    public ITargetsSelector GetPossibleTargetTilesMaybe() => DSL.TargetTiles + DSL.TilesAtDistance(DSL.Target, DSL.One);
    /// <summary>
    /// This ring lies outside the tiles of the other two groups, so shells sent here miss the
    /// target.
    /// </summary>
    public ITargetsSelector GetPossibleTargetTilesMiss() => DSL.TilesAtDistance(DSL.Target, DSL.Two);

    public IAmountFormula GetNumShellsTotal() => Constant(Const.nrOfProjectiles);

    /// <summary>
    /// One less than the turns started, held between 0 and the total. With 6 shells, turn 1 gives
    /// 0, turn 4 gives 3, and turn 9 gives 6 rather than 8.
    /// </summary>
    public IAmountFormula GetNumShellsGuaranteed() => DSL.Min(
        GetNumShellsTotal(), DSL.Max(DSL.Zero, DSL.Difference(DSL.StatAmount(DSL.Caster, StatType.TurnsStarted), DSL.One)));

    /// <summary>
    /// nrOfProjectiles_2 is the number of shells that do not go wide at first. With 6 shells and 4
    /// of these, no sure hit leaves 6 - 4 - 0 = 2 misses; 3 sure hits give -1, raised to 0.
    /// </summary>
    public IAmountFormula GetNumShellsMiss() => DSL.Max(
        DSL.Zero, DSL.Difference(DSL.Difference(GetNumShellsTotal(), Constant(Const.nrOfProjectiles_2)), GetNumShellsGuaranteed()));

    /// <summary>
    /// The remainder, so that the three groups add up to the total. In the same example it is 6 -
    /// (0 + 2) = 4 at first, and 6 - (3 + 0) = 3 with three sure hits.
    /// </summary>
    public IAmountFormula GetNumShellsMaybe() =>
        DSL.Max(DSL.Zero, DSL.Difference(GetNumShellsTotal(), DSL.Sum(GetNumShellsGuaranteed(), GetNumShellsMiss())));

    public IAmountFormula GetDamagePerShell(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public int GetHitsPerShell() => GetHits();

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var shells = Scatter(GetPossibleTargetTilesMiss(), GetNumShellsMiss())
            + Scatter(GetPossibleTargetTilesMaybe(), GetNumShellsMaybe())
            + Scatter(GetPossibleTargetTileGuaranteed(), GetNumShellsGuaranteed());
        // Shells may share a victim, but unique makes the suppressive fire trigger once per unit.
        var suppress = DSL.Foreach(
            DSL.Units(shells, unique: true), unit => DSL.TriggerAbility(DSL.Owner, TriggeredAbilityType.SuppressiveFire, DSL.Owner, DSL.Owner, unit));
        Execute(DSL.AtomicGroup(GroupType.BasiliskBarrage, StrikeWithAbility(shells, MinMaxDamage(abilityState)) & suppress), entities);
    }

    /// <summary>
    /// Duplicates let several shells fall on one tile, so a single target tile can take all the
    /// sure ones. The cache is needed because the strike and the suppression both read the result,
    /// and a second draw would pick other tiles.
    /// </summary>
    private TargetsSelector Scatter(ITargetsSelector tiles, IAmountFormula shells) =>
        DSL.Cache(DSL.PickRandomly(tiles, shells, allowDuplicates: true), matchAbilityEntities: false);

    /// <summary>
    /// Shows the sure shells only, not the total.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfProjectilesCurrent, GetNumShellsGuaranteed().Calculate(entities) } };
}

/// <summary>Sets the target's tiles on fire and inspires daemons around; daemons themselves it hits in their own way.</summary>
public sealed class BrazierOfHolyFireAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The target is a parameter, so the number of hits can be worked out for a given unit:
    /// GetHits2 for a daemon, GetHits for others.
    /// </summary>
    public IAmountFormula GetNumberOfHits(TargetsSelector target) => DSL.ConditionalAmount(DSL.HasTrait(target, UnitTrait.Daemon), GetHits2(), GetHits());
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The centre is included, so a target that is itself a daemon gets the extra damage effect
        // too.
        var around = DSL.SurroundingUnits(DSL.Target, Constant(Const.range_2), unique: true, includeCenter: true);
        // The fire is laid on the target tiles, not on the unit, so it does not depend on what the
        // strike does to the unit.
        Execute(
            Strike(DSL.Target, MinMaxDamage(abilityState), GetNumberOfHits(DSL.Target))
            & DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.TargetTiles)
            & AddEffect(EffectType.BrazierOfHolyFire_ExtraDmg, DSL.UnitsWithTrait(around, UnitTrait.Daemon), DSL.TurnsFromRounds(2)),
            entities);
    }
}

/// <summary>Others may react while the attack is still one.</summary>
public sealed class WelmarisCherubAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Together with the next method this lets the caster go on: the attack neither ends the turn
    /// nor counts as the use of its ability.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.False;
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    /// <summary>
    /// The evaluation stands inside the atomic group and runs immediately, so abilities that listen
    /// for AttackInAtomicGroup answer after the strike but before the group ends.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState)) & DSL.EvaluateAbilities(EventTriggerType.AttackInAtomicGroup, immediately: true),
        entities, GroupType.WelmarisCherub_Attack);
}

/// <summary>Also hits friends next to the target, and empty tiles, where that can be seen.</summary>
public sealed class QuiravelMissileAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    public TargetsSelector GetAdjacentDamageTargetsAll()
    {
        // The caster may stand next to the target, so it is taken out to spare it from its own
        // missile.
        var units = DSL.AdjacentUnits(DSL.Target, unique: true) - DSL.Caster;
        // Tiles are added beside units so that empty ground is struck as well. What the caster
        // cannot see is dropped last, from both kinds.
        return DSL.Unobscured(DSL.Caster, units + DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)));
    }

    /// <summary>
    /// Turns the mixed list into units: empty tiles fall away, and a unit found both directly and
    /// through its tile counts once.
    /// </summary>
    public TargetsSelector GetAdjacentDamageTargetsUnits() => DSL.Units(GetAdjacentDamageTargetsAll(), unique: true);

    /// <summary>
    /// Both strikes use the same damage range; the neighbours differ in their number of hits.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, MinMaxDamage(abilityState))
        & Strike(GetAdjacentDamageTargetsAll(), MinMaxDamage(abilityState), DSL.Direct(GetHitsAdjacent())),
        entities, GroupType.QuiravelMissile_Attack);
}

/// <summary>Hurts a pinned target more, pins it, and heals the caster and its kin around by a part of the damage.</summary>
public sealed class SpiritLeechAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Open for a single use.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// A target that is already pinned takes the extra on top: 30 and 10 give 40, otherwise 30. The
    /// flag goes on to MinMaxDamage, so a preview and the real attack share this rule.
    /// </summary>
    public IAmountFormula GetAttackDamage(AbilityState abilityState, bool isPrediction)
    {
        var damage = MinMaxDamage(abilityState, isPrediction);
        return DSL.ConditionalAmount(GetSuppressCondition(), DSL.Sum(damage, Variable(Var.extraDmg, abilityState)), damage);
    }

    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Psychic);
    public int GetAttackHits() => GetHits();

    public TargetsSelector GetHealTargets() =>
        DSL.Caster + DSL.UnitsFromFaction(DSL.AdjacentFriends(DSL.Caster, DSL.CasterTile, unique: true), UnitFaction.Vharrids);

    /// <summary>
    /// Reads the last damage the caster made, so it means something only after the strike.
    /// </summary>
    public IAmountFormula GetHealAmountForExecution(AbilityState abilityState) =>
        GetHealAmountFromDamageAmount(DSL.LastAttackDamageMade(DSL.Caster), abilityState);

    /// <summary>
    /// Before the strike there is no damage to read, so it is predicted from the same hits, profile
    /// and damage rule, and then turned into healing by the same percentage.
    /// </summary>
    public IAmountFormula GetHealAmountForPrediction(ITargetsSelector target, AbilityState abilityState) => GetHealAmountFromDamageAmount(
        DSL.DamagePredictionFormula(
            DSL.Caster, target, DSL.Direct(AbilityType), GetAttackDamage(abilityState, isPrediction: true), DSL.Direct(GetAttackHits()),
            GetAttackDamageProfile(), prioritizeKills: false),
        abilityState);

    /// <summary>
    /// Cached so that a damage formula keeps one answer, as this ability itself pins the target
    /// later on.
    /// </summary>
    private AbilityTrigger GetSuppressCondition() => DSL.Cache(DSL.HasEffect(DSL.Target, EffectType.Pinned));

    /// <summary>
    /// Rounded up, so small hits still heal: 25 percent of 10 is 2.5, which gives 3.
    /// </summary>
    private IAmountFormula GetHealAmountFromDamageAmount(IAmountFormula finalDamage, AbilityState abilityState) =>
        DSL.PercentageOf(finalDamage, Variable(Var.hpToHealPct, abilityState), RoundingRule.Ceil);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The random damage is fixed once here, before the behaviour is put together.
        var damage = DrawnOnce(GetAttackDamage(abilityState, isPrediction: false), entities);
        var healAmount = DSL.Cache(GetHealAmountForExecution(abilityState));
        // SetCache must come right after the strike: earlier it would read the damage of a
        // previous attack. Holding the amount then gives the caster and its kin the same healing,
        // whatever happens in between.
        Execute(
            StrikeWithAbility(DSL.Target, damage, profile: GetAttackDamageProfile())
            + DSL.SetCache(healAmount)
            + AddEffect(EffectType.Pinned, DSL.Target)
            + DSL.Heal(DSL.Caster, GetHealTargets(), healAmount),
            entities);
    }
}

/// <summary>Also hits the enemies next to the target, with another damage.</summary>
public sealed class StaffOfStarsAbility() : AActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Searched from the target's tiles; the target is taken out so that it does not take the
    /// second damage as well.
    /// </summary>
    public TargetsSelector GetSecondaryTargetsSelector() => DSL.AdjacentEnemies(DSL.Caster, DSL.TargetTiles, unique: true) - DSL.Target;
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public IAmountFormula GetSecondaryDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage2(abilityState, isPrediction);

    /// <summary>
    /// The real attack asks for amounts with isPrediction false; a preview can call the same
    /// getters with true.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        Strike(DSL.Target, GetDamage(abilityState, isPrediction: false))
        & Strike(GetSecondaryTargetsSelector(), GetSecondaryDamage(abilityState, isPrediction: false)),
        entities, GroupType.DamageChain);
}

/// <summary>Also hits all units next to the target, friends too.</summary>
public sealed class KlunkbombAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Side is not checked, and a caster that stands next to the target is among these units.
    /// </summary>
    public TargetsSelector GetOtherTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // One formula serves both strikes, so the neighbours differ from the target only in their
        // hits.
        var damage = MinMaxDamage(abilityState);
        Execute(DSL.AtomicGroup(Strike(DSL.Target, damage) + Strike(GetOtherTargets(), damage, DSL.Direct(GetHits2()))), entities);
    }
}

/// <summary>Freezes the tiles around the target, and strikes all enemies on ice, wherever they are. Flying ones are stunned.</summary>
public sealed class StormcallerAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.AllowSteppableUnit), AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetAddIceTiles() => DSL.TargetTiles + DSL.AdjacentTiles(DSL.TargetTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // First read by the strike, when the new ice is already there. The cache then keeps the
        // same enemies for the stun, even if the strike has changed who is alive.
        var struck = DSL.Cache(
            DSL.EntitiesOnTilesWithEffect(DSL.Enemies(DSL.Owner, DSL.AllAliveUnits()), EffectType.Ice), matchAbilityEntities: false);
        // Ice comes first, so enemies who stood on bare ground near the target are struck in the
        // same use.
        Execute(
            AddEffect(EffectType.Ice, GetAddIceTiles())
            + StrikeWithAbility(struck, MinMaxDamage(abilityState))
            + AddEffect(EffectType.Stunned, DSL.UnitsWithTrait(struck, UnitTrait.Flying), DSL.TurnsFromRounds(1)),
            entities);
    }
}

/// <summary>Leaps over to more enemies, each next to one that was struck.</summary>
public sealed class StormOfWrathAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The function offers the enemies next to the one just struck, and the variable limits how
    /// many are added. The next target is picked before the last hit is carried out, so a struck
    /// unit that dies still leads the chain on.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.ChainAbilityDamage(
            DSL.Target, struck => DSL.AdjacentEnemies(DSL.Caster, struck, unique: true), Variable(Var.maxAdjacentTargets, abilityState),
            MinMaxDamage(abilityState), AbilityType, null, new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(GetDamageProfile()) },
            new() { SelectNextTargetBeforeExecutingTheLast = true }),
        entities, GroupType.StormOfWrath_Attack);
}

/// <summary>Also hits all units next to the target.</summary>
public sealed class GarrotvineCannonAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAttackDamageOptions, TargetingRule.TargetIsNotAdjacent), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Hides the inherited method. The config must name a damage profile here, as reading Value
    /// from an empty one throws.
    /// </summary>
    public new DamageProfileType GetDamageProfile() => Config.GetDamageProfile()!.Value;
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();
    public TargetsSelector GetAdjacentDamageTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);
    public IAmountFormula GetDamageAmountMain(AbilityState abilityState) => MinMaxDamageAverage(abilityState);
    public IAmountFormula GetDamageAmountAdjacent(AbilityState abilityState) => MinMaxDamage2Average(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var profile = GetDamageProfile();
        // The weapon is announced as ranged before the strikes, with the same profile that both of
        // them use.
        ExecuteAtomic(
            DSL.InformWeapon(profile, isMelee: false)
            & Strike(DSL.Target, MinMaxDamage(abilityState), profile: profile)
            & Strike(GetAdjacentDamageTargets(), MinMaxDamage2(abilityState), DSL.Direct(GetHitsAdjacent()), profile),
            entities, GroupType.GarrotvineCannon_AtomicGroup);
    }
}

/// <summary>Also hits two units behind the target, and pierces the armour of two.</summary>
public sealed class SuperchargeAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamageToMainTarget(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetDamageToSecondaryTargets(AbilityState abilityState) => MinMaxDamage2(abilityState);
    public int GetHitsToMainTarget() => GetHits();
    public int GetHitsToSecondaryTargets() => GetHits2();
    /// <summary>
    /// Behind is judged from the caster's tiles, so it changes with where the caster stands.
    /// </summary>
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    /// <summary>
    /// An upper limit: with one unit behind the target, only that one can be drawn.
    /// </summary>
    public int GetMaxSecondaryTargets() => 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Drawn for the effect and again for the attack.
        var behind = DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true);
        // Plasma applies only if the config names no profile.
        var profile = GetDamageProfileOrDefault(DamageProfileType.Plasma);
        // The effect stands before the strikes so that it is already in place when they land. It
        // is given for one round.
        ExecuteAtomic(
            AddEffect(EffectType.Supercharge_ExtraPiercing, DSL.Target + behind, DSL.TurnsFromRounds(1))
            & Strike(DSL.Target, GetDamageToMainTarget(abilityState), profile: profile)
            & Strike(behind, GetDamageToSecondaryTargets(abilityState), DSL.Direct(GetHitsToSecondaryTargets()), profile),
            entities, GroupType.Ability_AtomicGroup);
    }
}

/// <summary>Strikes all enemies who are marked, and marks the target for the next time.</summary>
public sealed class TwinSeekerMissileSystemAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    private const int MarkedRounds = 2;

    /// <summary>
    /// Looks over the whole board for marked enemies, so the chosen target is among them only if it
    /// already has a mark.
    /// </summary>
    public TargetsSelector GetAttackTargets() => DSL.EntitiesWithEffects(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()), [EffectType.Lumivex]);
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public IAmountFormula GetHitsFormula() => DSL.Direct(GetHits());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A mark that is renewed lasts as long as a new one.
        var mark = AddEffect(EffectType.Lumivex, DSL.Target, DSL.TurnsFromRounds(MarkedRounds));
        // The strike must stand before the mark, or the new target would be hit at once. With no
        // enemy marked, a first use on A strikes nobody and marks A; a second use on B in time
        // strikes A and marks B.
        ExecuteAtomic(
            StrikeWithAbility(GetAttackTargets(), GetDamageFormula(abilityState), GetHitsFormula(), GetDamageProfileOrDefault(DamageProfileType.Blast)) & mark,
            entities, GroupType.Ability_AtomicGroup);
    }
}
