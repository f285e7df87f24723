/*
 * Builds the strikes of several weapons, each with its own limits on whom it may hit. Dynamic
 * checks judge a target before use, and ExecuteBehaviour then joins the strike, moves and effects
 * into one chain. Execution draws on the public selectors and damage getters, so a change to one
 * of those changes the strike as well. EntropyCannonsAbility.IsWeakened is shared with
 * FestrangMortarAbility, which keeps their idea of a weakened enemy the same.
 */
namespace KalnBattle;

// Strikes with configured weapons that look for weakened or distant enemies.

/// <summary>Hits those behind the target, too. Of no use where the ground is contaminated already.</summary>
public sealed class BlightGrenadesAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.True,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowObscuredTarget),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamageFormula(AbilityState abilityState) => MinMaxDamage(abilityState);
    public int GetAttackHits() => GetHits();
    /// <summary>
    /// What counts as behind depends on where the caster stands, so the selector takes the caster's
    /// tiles as well.
    /// </summary>
    public TargetsSelector GetValidSecondaryTargetsSelector() => DSL.UnitsDirectlyBehind(DSL.CasterTiles, DSL.Target);
    public int GetMaxSecondaryTargets() => 2;

    /// <summary>
    /// One contaminated tile is enough to refuse the target: a unit on two tiles is not valid even
    /// if the other one is clear.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        targetTiles.Exists(tile => tile.IsOnTileWithEffect(EffectType.Contaminated, State)) ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Both throws belong to one atomic group. With three units behind the target, two are
        // picked at random and the third is spared.
        ExecuteAtomic(
            Throw(DSL.Target) & Throw(DSL.PickRandomly(GetValidSecondaryTargetsSelector(), GetMaxSecondaryTargets(), includeTaunt: true)), entities,
            GroupType.Ability_AtomicGroup);

        // Plasma applies when the weapon has no damage profile configured.
        AbilityBehaviour Throw(TargetsSelector targets) =>
            StrikeWithAbility(targets, GetDamageFormula(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Plasma));
    }
}

/// <summary>Reaches the whole board, but only enemies in the contagion around the caster's side, or with less armour than they should have.</summary>
public sealed class EntropyCannonsAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    /// <summary>
    /// The dynamic rule is left out here, so a target that is no longer weakened does not stop an
    /// ability already under way.
    /// </summary>
    protected override TargetingOptions? GetTargetingOptionsForContinue() =>
        new TargetingOptions(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile);

    /// <summary>
    /// Targets that are not units pass without a check. For units the trigger is evaluated at once,
    /// in a context built by hand that names the caster as the actor too.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        !target.IsUnit() || IsWeakened(DSL, DSL.Target).ShouldTrigger(new(caster: caster, actor: caster, target: target), EventTriggerType.Custom)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>
    /// Either the aura or reduced armour will do. The armour part also asks for an initial value
    /// above zero: a unit that starts with 5 and has a negative modifier counts, one that starts
    /// with 0 does not.
    /// </summary>
    internal static AbilityTrigger IsWeakened(DSLFactory dsl, TargetsSelector target) =>
        dsl.IsInTeamContagionsOfOshpelAura(target, dsl.Caster)
        | (dsl.HasNegativeModifier(target, StatType.FixedArmor)
            & dsl.AmountIsGreaterThanZero(dsl.StatAmount(target, StatType.FixedArmor, StatPart.Initial)));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Energy)), entities);
}

/// <summary>Contaminates an area. Weakened enemies there, as for <see cref="EntropyCannonsAbility"/>, are hit and pinned.</summary>
public sealed class FestrangMortarAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    /// <summary>
    /// Uses ActiveTarget, the unit that the filter is looking at, because the ability's own target
    /// is a tile.
    /// </summary>
    public AbilityTrigger GetIsValidAdjacentEnemyTrigger() => EntropyCannonsAbility.IsWeakened(DSL, DSL.ActiveTarget);

    /// <summary>
    /// Yields nothing when the tile is empty or its enemy is not weakened, and the tile can still
    /// be contaminated.
    /// </summary>
    public TargetsSelector GetMainDamageTarget() =>
        DSL.Filter(DSL.Enemies(DSL.Caster, DSL.Units(DSL.Target, unique: true)), GetIsValidAdjacentEnemyTrigger());

    /// <summary>
    /// Not yet filtered for weakness; GetAdjacentDamageTargets does that.
    /// </summary>
    public TargetsSelector GetAdjacentEnemies() => DSL.Enemies(DSL.Caster, DSL.Units(DSL.AdjacentTiles(DSL.Target), unique: true));
    public TargetsSelector GetAdjacentDamageTargets() => DSL.Filter(GetAdjacentEnemies(), GetIsValidAdjacentEnemyTrigger());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // A big enemy can stand on the target tile and on one beside it, so duplicates are removed
        // to hit it once.
        var victims = DSL.Unique(GetMainDamageTarget() + GetAdjacentDamageTargets());
        // The target tile takes one of the configured tiles: with nrOfTiles at 4, three adjacent
        // ones are picked at random.
        var others = DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), DSL.Subtract(Variable(Var.nrOfTiles, abilityState), DSL.One));
        Execute(
            StrikeWithAbility(victims, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Toxic))
            & AddEffect(EffectType.Pinned, victims)
            & DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, DSL.Target, DSL.Target + others),
            entities);
    }
}

/// <summary>Flies to a distant target, strikes it, and blinds all near it with light.</summary>
public sealed class LightOfCaldrethAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent | TargetingRule.CasterHasNotMoved | TargetingRule.AllowObscuredTarget
        | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>
    /// The leap is checked beforehand, because execution needs a landing tile beside the target.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(
        IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        GetInvalidLeapReason(caster, casterTiles, targetTiles);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Keeps free tiles next to the target that lie no farther from the caster than the
        // configured range; the exact range still counts.
        var reachable = DSL.Filter(
            DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), !DSL.AmountIsGreater(DSL.MinDistance(DSL.ActiveTarget, DSL.CasterTiles), Constant(Const.range)));
        var landing = DSL.First(DSL.SortTilesByUtility(reachable, DSL.Caster, UtilityType.Tile), 1);
        // The center is left out of the search and the target added by hand, so the target skips
        // the filter on unit kinds and is in the set once.
        var blinded = DSL.Target + DSL.NonSteppableOrObjectUnits(
            DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.Target, Constant(Const.range_2), unique: true, includeCenter: false)));
        // The effect on the owner precedes the flight. Strike and blinding share one condition, so
        // if the owner is dead after the move neither takes place.
        Execute(
            AddEffect(EffectType.Infiltrate_UnitEffect, DSL.Owner, DSL.One)
            + DSL.MoveUnit(DSL.Caster, landing, new() { OverridePathfinderType = PathfinderType.Fly })
            + DSL.If(
                DSL.IsAlive(DSL.Owner),
                Strike(DSL.Target, GetDamage(abilityState, isPrediction: false), profile: GetDamageProfileOrDefault(DamageProfileType.Scorv))
                + AddEffect(EffectType.LightOfCaldreth, blinded, DSL.TurnsFromRounds(Constant(Const.nrOfRounds)))),
            entities);
    }
}

/// <summary>Strikes all enemies around the caster, one alone the harder.</summary>
public sealed class MurderousSwingAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The choice hangs on the count alone: two or more enemies take the plain damage each, and a
    /// count of one or zero selects the raised damage.
    /// </summary>
    public IAmountFormula GetCorrectDamage(AbilityState abilityState, IAmountFormula adjacentUnits, bool isPrediction) => DSL.If(
        DSL.AmountIsGreater(adjacentUnits, DSL.One), GetMultipleUnitsDamage(abilityState, isPrediction), GetSingleUnitDamage(abilityState, isPrediction));

    public IAmountFormula GetMultipleUnitsDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>
    /// Built on the damage for several units, so changes there carry over. With 20 and an extraDmg
    /// of 10, a lone enemy takes 30.
    /// </summary>
    public IAmountFormula GetSingleUnitDamage(AbilityState abilityState, bool isPrediction) =>
        DSL.Sum(GetMultipleUnitsDamage(abilityState, isPrediction), Variable(Var.extraDmg, abilityState));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The same selector gives the targets and the count, so the damage fits the number of
        // enemies struck.
        var enemies = DSL.AdjacentEnemies(DSL.Caster, unique: true);
        Execute(Strike(enemies, GetCorrectDamage(abilityState, DSL.Count(enemies), isPrediction: false)), entities);
    }
}

/// <summary>A shot on the side that pins the target.</summary>
public sealed class SentinelDirectivesAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.True, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsNotAdjacent),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Together with ActiveAbilityIsUsed, this lets the caster shoot and still have its turn.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.No;
    /// <summary>
    /// The answer is false whatever the caster has done, so the shot does not register as its used
    /// ability.
    /// </summary>
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;

    /// <summary>
    /// The weapon's profile is announced as ranged before the strike, and the pin follows it.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.InformWeapon(GetDamageProfile(), isMelee: false) + Strike(DSL.Target, MinMaxDamage(abilityState))
        + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target),
        entities);
}
