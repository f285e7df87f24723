/*
 * Pairs attacks with new units, either by hitting directly or by having the spawned units strike.
 * Classes with ExecuteBehaviour run their steps through Execute; those with CreateBehaviour only
 * return a composed behaviour. The order of the joined steps matters, as a spawn or a move changes
 * what later selectors find, so DSL.Cache, DSL.SetCache and DSL.Get hold a choice fixed where it
 * is needed again. AirshipStrike_AttackAbility also leaves state behind: it raises
 * Var.extraSummons on its owner, which SupplyDropAbility reads as its number of extra drops.
 */
namespace KalnBattle;

// Attacks of the older roster that also bring units. EmptyOrHasSteppableUnit is what was free then.

/// <summary>Drops mines around the target. Every use makes the next supply drop bigger.</summary>
public sealed class AirshipStrike_AttackAbility() : ANormalAttackAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>
    /// SupplyDropAbility reads this same variable; if the two differ, the bonus has no effect.
    /// </summary>
    public static AbilityVariableType SupplyDropModificationVariableType => Var.extraSummons;

    public IAmountFormula AttackAmount() => DSL.StatAmount(DSL.Caster, StatType.Attack);

    /// <summary>
    /// Predicts the hit on the main target alone, with the AttackAmount that the cast uses too. The
    /// damage to a second enemy is not part of it.
    /// </summary>
    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor) =>
        BattleQuery.GetAttackPrediction(
            entities.Caster, entities.Target, entities.CasterTile, AbilityType, () => AttackAmount().Calculate(entities), static () => 1, bypassArmor);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // At most one other enemy next to the target is hit as well, with the ability's own damage
        // range and not the caster's attack.
        var other = DSL.PickRandomly(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.TargetTiles, unique: true)), 1);
        var mines = DSL.RandomAmount(Variable(Var.minLandmines, abilityState), Variable(Var.maxLandmines, abilityState));
        // The last step adds 1 to the owner's modification at each use, so after 3 strikes it has
        // grown by 3.
        var attack = Hit(DSL.Target, AttackAmount()) & Hit(other, MinMaxDamage(abilityState))
            & DSL.Spawn(
                DSL.Caster, DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), mines),
                Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] })
            & DSL.AddAbilityModification(DSL.Owner, SupplyDropModificationVariableType, DSL.One);
        DSL.AtomicGroup(GroupType.AirshipStrike_Attack, () => Execute(attack, entities));
    }
}

/// <summary>Flies back to where its turn began, and leaves a unit where it attacked from.</summary>
public sealed class DiveBombingAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The average of the range that ExecuteBehaviour passes to the attack, so a single hit can do
    /// more or less than this.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Read out now and held with Get, because the caster flies off before the unit is left on
        // this tile.
        var attackTile = DSL.Get(DSL.CasterTile.SelectFirst(entities));
        var returnTile = DSL.TurnStartTile(DSL.Caster);
        // Checked after the move, when the caster no longer stands on the tile; checked earlier,
        // it would find the caster there.
        var leaveUnit = DSL.If(
            DSL.IsWalkable(attackTile) & DSL.IsEmptyOrSteppable(attackTile),
            DSL.Spawn(DSL.Caster, attackTile, Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. PassiveLevel(abilityState)] }));
        // The return needs a living caster that has moved, and a start tile that is walkable and
        // free. If one of these fails, the caster stays where it is and leaves no unit, since
        // leaveUnit hangs on the same condition.
        Execute(
            DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, MinMaxDamage(abilityState), AbilityType)
            & DSL.If(
                DSL.OwnerIsAlive() & DSL.HasFlag(DSL.Owner, UnitFlag.Moved) & DSL.IsWalkable(returnTile) & DSL.IsEmptyOrSteppable(returnTile),
                DSL.MoveUnit(DSL.Caster, returnTile) & leaveUnit),
            entities);
    }
}

/// <summary>Spills the catch over all tiles around the target, half of it big, and hits whoever is there.</summary>
public sealed class EmptyTheNetAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private TargetsSelector Area => DSL.SurroundingTiles(DSL.Target, includeCenter: true);

    /// <summary>
    /// Friends are hit as well; only the caster is taken out.
    /// </summary>
    public TargetsSelector DamageTargets() => DSL.Units(Area, unique: true) - DSL.Caster;
    /// <summary>
    /// The target's own tile belongs to Area but drops out here along with the tiles of the other
    /// victims, so what remains is ground without a unit.
    /// </summary>
    public TargetsSelector TilesToSpawnOwn() => Area - DSL.Tiles(DamageTargets()) - DSL.CasterTile;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // SetCache fills this as the first step below, before anything is spawned. Otherwise the
        // new units, standing in the same area, would be among the victims of the final hit.
        var victims = DSL.Cache(DamageTargets());
        var tiles = DSL.Cache(TilesToSpawnOwn());
        // How many big ones there are is drawn at random, so the split differs between casts. The
        // cache makes both spawns use one draw: with 6 tiles and 2 drawn, the other 4 get the
        // other kind. A second draw could fill a tile twice or leave it empty.
        var tilesOfBigOnes = DSL.Cache(DSL.PickRandomAmount(tiles));
        StatModifier[] levels = [.. PassiveLevel(abilityState), .. ActiveLevel(abilityState)];
        return DSL.SetCache(victims)
            & DSL.Spawn(
                DSL.Owner, tilesOfBigOnes, Config.GetStringConstant(Const.unitId_2), new() { OverrideStats = [.. AttackAndHealth(abilityState), .. levels] })
            & DSL.Spawn(DSL.Owner, tiles - tilesOfBigOnes, Config.GetStringConstant(Const.unitId), new() { OverrideStats = [.. levels] })
            & Hit(victims, DmgDamage(abilityState));
    }
}

/// <summary>Puts up a gun that shoots at once, and cannot move.</summary>
public sealed class FireSpitterAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    /// <summary>
    /// The stats are part of the spawn, so the gun has them when its AI attack runs. With a
    /// Movement of 0 it shoots from the target tile, and the range constant decides how far.
    /// Armour, attack and health depend on the ability state, the range does not.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Spawn(
        DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget),
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState),
                Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.hp, abilityState),
                new(StatType.Range, StatPart.Initial, Config.GetNumberConstant(Const.range)),
                new(StatType.Movement, StatPart.Initial, 0),
            ],
        });
}

/// <summary>Fills the ground around the enemies next to the caster. At least one of the brood is big, and the big ones act at once.</summary>
public sealed class HatchTadpolesAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    private const int PercentOfSmallOnes = 75;

    /// <summary>
    /// Two enemies standing close share neighbouring tiles; without Unique such a tile would be
    /// filled twice.
    /// </summary>
    public TargetsSelector AdjacentFreeTilesOfEnemies() => DSL.Unique(DSL.EmptyOrHasSteppableUnit(
        DSL.AdjacentTiles(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.CasterTile, unique: true)))));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Held fixed, because the tiles stop being free as the brood hatches, yet the last step
        // needs them again to find the big ones.
        var tiles = DSL.Cache(AdjacentFreeTilesOfEnemies());
        // One tile is set aside for a big one whatever the rolls say, so even a single free tile
        // brings one.
        var sureTile = DSL.Cache(DSL.PickRandomly(tiles, 1));
        StatModifier[] levels = [.. PassiveLevel(abilityState), .. ActiveLevel(abilityState)];
        // A roll of at least 100 - 75 = 25 means small: 24 gives a big one, 25 a small one.
        var isSmall = DSL.AmountIsEqualOrGreater(DSL.RandomAmount(0, 100), DSL.Direct(100 - PercentOfSmallOnes));
        // The action comes after all have hatched. The filter by unitId leaves out the small ones,
        // which carry unitId_2.
        return DSL.Foreach(tiles - sureTile, tile => DSL.If(isSmall, HatchSmall(tile), HatchBig(tile)))
            & HatchBig(sureTile)
            & DSL.PerformAIAction(DSL.UnitsWithId(tiles, Config.GetStringConstant(Const.unitId)), actAsAGroup: false, forced: true);

        AbilityBehaviour HatchSmall(TargetsSelector tile) =>
            DSL.Spawn(DSL.Caster, tile, Config.GetStringConstant(Const.unitId_2), new() { OverrideStats = [.. levels] });

        AbilityBehaviour HatchBig(TargetsSelector tile) => DSL.Spawn(DSL.Caster, tile, Config.GetStringConstant(Const.unitId), new()
        {
            OverrideStats =
            [
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                .. levels,
            ],
        });
    }
}

/// <summary>Brothers come to the enemy's side and attack it. The longer the caster has fought, the healthier they are.</summary>
public sealed class HolyBrothersAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    public int MaxAmountOfSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    /// <summary>
    /// Remaining grows with the turns the caster has started, up to its initial health. With 100
    /// initial health and an hp of 30, the second turn gives 60 and the fourth min(100, 120) = 100.
    /// </summary>
    public (IAmountFormula Remaining, IAmountFormula Total) GetRemainingAndTotalHpForSummons(AbilityState abilityState)
    {
        var total = DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Initial);
        return (DSL.Min(total, DSL.Multiply(Variable(Var.hp, abilityState), DSL.StatAmount(DSL.Caster, StatType.TurnsStarted))), total);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (remaining, total) = GetRemainingAndTotalHpForSummons(abilityState);
        var tiles = DSL.Cache(DSL.First(DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster), MaxAmountOfSummons()));
        // Maximum is the full total and Current only the part earned so far, so brothers called
        // early arrive wounded instead of having a lower maximum.
        return DSL.Spawn(DSL.Caster, tiles, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
                [Stat(StatType.Armor, StatPart.Initial, Var.armor, abilityState), Stat(StatType.Attack, StatPart.Initial, Var.dmg, abilityState)],
            OverrideStatsFormulas = [new(StatType.Health, StatPart.Maximum, total), new(StatType.Health, StatPart.Current, remaining)],
            Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType),
        });
    }
}

/// <summary>Units come to all free tiles around the target before the others there are hit.</summary>
public sealed class MegaShooterMayhemAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The main target is taken out because it gets an attack of its own with other damage.
    /// </summary>
    public TargetsSelector AdjacentTargets() => DSL.Enemies(DSL.Owner, DSL.AdjacentUnits(DSL.TargetTiles, unique: true)) - DSL.Target;
    public IAmountFormula TargetDamage(IEntity owner, AbilityState abilityState) => WithModification(MinMaxDamageAverage(abilityState), owner);
    public IAmountFormula AdjacentTargetsDamage(IEntity owner, AbilityState abilityState) => WithModification(MinMaxAdjacentDamageAverage(abilityState), owner);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var (damage, lesserDamage) = (TargetDamage(entities.Owner, abilityState), AdjacentTargetsDamage(entities.Owner, abilityState));
        Execute(DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, damage, AbilityType), entities);
        // Runs between the two attacks, while the neighbours still hold their tiles. After the
        // second attack, the tiles of those it killed could be filled as well.
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), Config.GetStringConstant(Const.unitToSpawn),
                new() { OverrideStats = [.. PassiveLevel(abilityState)] }),
            entities);
        Execute(DSL.AttackWithAttackDamage(DSL.Owner, AdjacentTargets(), lesserDamage, AbilityType), entities);
    }

    /// <summary>
    /// Raises both kinds of damage by the same amount: averages of 40 and 20 with a modification of
    /// 5 give 45 and 25. The modification is read when the formula is built, which is before the
    /// first attack.
    /// </summary>
    private IAmountFormula WithModification(IAmountFormula damage, IEntity owner) => DSL.Sum(damage, DSL.Get(owner.GetAbilityStatModification(Var.extraDmg)));
}
