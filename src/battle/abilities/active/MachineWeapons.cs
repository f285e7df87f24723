/*
 * Defines the abilities that machines use from beside the board. The constructor arguments of a
 * class state what may be aimed at, with the whole board in range and no caster tile required, and
 * ExecuteBehaviour composes DSL steps and passes them to Execute. The ordnance and the test weapon
 * strike at once, while the incinerator, the rocket launcher and the rail rifle deal no damage
 * here and leave effects behind for it. The incinerator borrows its triangle from
 * DaemonicOrdnanceAbility, so a change to GetMachineTargetArea moves both areas.
 */
namespace KalnBattle;

// Weapons of machines, which stand beside the board: they need no tile, and reach all of it.

/// <summary>Strikes enemies in a burning area, and sets all of it on fire. Crits come more often with every use.</summary>
public sealed class DaemonicOrdnanceAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Adding and removing the crit bonus both go through this one definition, so they touch the
    /// same part of the same stat.
    /// </summary>
    private static readonly Stat _criticalDamage = new(StatType.CriticalDamage, StatPart.Current);

    public TargetsSelector GetTargetAreaTiles() => GetMachineTargetArea(DSL);

    /// <summary>
    /// Fire is a condition on the tile, not on the unit: the area is first cut down to burning
    /// tiles, and the enemies are then read from those. A unit on several burning tiles counts
    /// once.
    /// </summary>
    public TargetsSelector GetAllDamageableTargets() =>
        DSL.Enemies(DSL.Caster, DSL.Units(DSL.Filter(GetTargetAreaTiles(), DSL.HasEffect(DSL.ActiveTarget, EffectType.Fire)), unique: true));

    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>The tile and the two beyond it, as seen from the side where the current player's machines stand.</summary>
    public static TargetsSelector GetMachineTargetArea(DSLFactory dsl) => dsl.TilesInTriangleShape(
        dsl.Target,
        dsl.ConditionalAmount(dsl.IsPositionMachineForCurrentPlayer(MachineOfWarPosition.Bottom), (int)Corner.NorthEast, (int)Corner.SouthWest));

    /// <summary>
    /// The order carries the rule. Fire is laid after the strike, so tiles lit by this use do not
    /// add victims to it. The crit damage is raised just before the strike and lowered by the same
    /// amount just after, so the bonus does not outlast it.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType critChance = EffectType.DaemonicOrdnance_ExtraCritChance;
        // One is added to the recorded number of uses, so the factor is not zero on a count of 0.
        // With a count of 2 it is 3, and a configured chance of 5 would give 15.
        var uses = DSL.Sum(DSL.TotalActiveAbilityUsed(DSL.Owner, AbilityType), DSL.One);
        var extraCritDamage = Variable(Var.extraCritDmg, abilityState);
        var extraCritChance = DSL.Multiply(uses, Variable(Var.extraCritChance, abilityState));
        Execute(
            DSL.ChangeStat(DSL.Owner, _criticalDamage, ChangeStatMode.Add, extraCritDamage)
            + Strike(GetAllDamageableTargets(), MinMaxDamage(abilityState))
            + DSL.ChangeStat(DSL.Owner, _criticalDamage, ChangeStatMode.Remove, extraCritDamage)
            + DSL.If(
                DSL.HasEffect(DSL.Owner, critChance),
                DSL.AddOrUpdateStaticStatModifierEffect(DSL.Owner, critChance, StatType.CriticalChance, extraCritChance))
            + AddEffect(EffectType.Fire, GetTargetAreaTiles()),
            entities);
    }
}

/// <summary>
/// Hits a single enemy once, with no area and no lasting effect. The damage profile is fixed in the
/// code and not read through GetDamageProfileOrDefault.
/// </summary>
public sealed class MachineTestAbility() : AActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Ranged;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(StrikeWithAbility(DSL.Target, DmgDamage(abilityState), DSL.One, DamageProfileType.Scorv), entities);
}

/// <summary>Covers an area with its fire, and shoots at those who move there.</summary>
public sealed class MacroPlasmaIncineratorAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Narrows the shared triangle to walkable tiles whose elevation is within one step of the
    /// target. With the target at elevation 2, tiles at 1, 2 and 3 stay and one at 4 drops out.
    /// </summary>
    public TargetsSelector GetTargetAreaTiles() =>
        DSL.TilesOnSameElevation(DSL.Target, DSL.Walkable(DaemonicOrdnanceAbility.GetMachineTargetArea(DSL)), allowedDifference: 1);

    /// <summary>
    /// The effect on the tiles and the one on the owner work as a pair and get the same duration of
    /// one round. Change both durations together, or one half outlives the other.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.MacroPlasmaIncinerator_Tile, GetTargetAreaTiles(), DSL.TurnsFromRounds(1))
        & AddEffect(EffectType.MacroPlasmaIncinerator_AutoAttack, DSL.Owner, DSL.TurnsFromRounds(1)),
        entities);
}

/// <summary>Marks the tile that the rockets are aimed at, and those around it, where the strays fall.</summary>
public sealed class BrunhalRocketLauncherAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowNullCasterTile | TargetingRule.CasterHas2TurnsLeft),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The units around the aimed tile, each listed once even if it covers several neighbouring
    /// tiles. The aimed tile itself is not part of this.
    /// </summary>
    public TargetsSelector GetAdditionalTargets() => DSL.AdjacentUnits(DSL.Target, unique: true);

    /// <summary>
    /// The aimed tile gets its own bond and the spotted mark, while the pending bond goes to that
    /// tile and its neighbours alike. The first bond is thus what tells the centre from the rest.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Inform(TagKey.Team_Index, DSL.UnitsTeamId(DSL.Owner))
        + AddBondToCaster(EffectType.BrunhalRocketLauncher, DSL.Target)
        + AddBondToCaster(EffectType.BrunhalRocketLauncher_PendingTarget, DSL.Target + DSL.AdjacentTiles(DSL.Target))
        + AddEffect(EffectType.BrunhalRocketLauncher_SpottedTarget, DSL.Target),
        entities);
}

/// <summary>Takes aim at a unit or machine. The shot follows.</summary>
public sealed class HeavyRailRifleAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsActor | TargetingRule.CasterHas2TurnsLeft),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Splits the attack in two: a mark on the target and a pending attack on the caster. No damage
    /// is dealt here, which is why the targeting rules ask for two turns left.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.HeavyRailRifle_PendingTarget, DSL.Target) & AddEffect(EffectType.HeavyRailRifle_PendingAttack, DSL.Caster), entities);
}
