/*
 * Five abilities that describe their effect in CreateBehaviour as a chain of steps, where the
 * order decides the result. CobraPushAbility and MeteoriteAbility clear tiles by damage and
 * displacement, settle the deaths, and only then spawn on what has become free. GetOverHereAbility
 * and HolyBoltAbility move the target before they hit it, while CrushingTossAbility only offers
 * data.
 */
namespace KalnBattle;

// Attacks that push, pull and throw.

/// <summary>Pushes the target, and enemies next to both, ahead. Something comes to where they were.</summary>
public sealed class CobraPushAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.DirectTargetAttack)
{
    public TargetsSelector GetEnemyTiles(ITargetsSelector target)
    {
        var tiles = DSL.Tiles(target);
        // The intersection keeps the tiles that touch both the caster and the target, so enemies
        // beside only one of them are left out.
        var besides = DSL.AdjacentTiles(DSL.CasterTile) & DSL.AdjacentTiles(tiles);
        // Cached because the push moves the units: the later steps must still mean the tiles that
        // the enemies held before it. Dead units are included.
        return DSL.Cache(DSL.Tiles(DSL.Enemies(DSL.Caster, tiles + besides, onlyAlive: false)));
    }

    /// <summary>
    /// One vector, from the caster's side towards the target, serves for all pushed units, so they
    /// move in parallel and not each away from the caster.
    /// </summary>
    public IVectorFormula GetPushVector(ITargetsSelector target) => DSL.VectorFromAdjacentTo(DSL.CasterTile, target);
    public TargetsSelector GetPushTargetTile(ITargetsSelector targetTile, ITargetsSelector target) => DSL.TileFromVector(targetTile, GetPushVector(target));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var targetTiles = DSL.Cache(DSL.Tiles(DSL.Target));
        var enemyTiles = GetEnemyTiles(targetTiles);
        var options = new SpawnUnitOptions
        {
            OverrideStats =
            [
                Stat(StatType.Armor, StatPart.Initial, Var.summonArmor, abilityState),
                Stat(StatType.Attack, StatPart.Initial, Var.summonDmg, abilityState),
                Stat(StatType.Health, StatPart.Initial, Var.summonHp, abilityState),
            ],
        };
        // The DmgDamage hit goes only to units on the target's own tiles, while the push takes the
        // targetable units on all the cached ones. CanAddUnit comes after push and kill, so a tile
        // whose unit could not be moved and still lives gets no spawn.
        return DSL.AttackTiles(enemyTiles)
            & Hit(DSL.Units(targetTiles, unique: true), DmgDamage(abilityState))
            & DSL.DisplaceUnitInAdjacentDirection(
                DSL.Caster, DSL.Units(enemyTiles, unique: true, UnitSelectionType.OnlyTargetable), GetPushVector(DSL.Target))
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(enemyTiles))
            & DSL.Spawn(DSL.Caster, DSL.CanAddUnit(enemyTiles), Config.GetStringConstant(Const.unitId), options);
    }
}

/// <summary>Does nothing by itself: the computer player throws the target by the shape given here.</summary>
public sealed class CrushingTossAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsDisplaceable), AbilityAttackType.Others)
{
    public IReadOnlyList<PathDefinitionNode> TargetingShapeDirections { get; } =
    [
        To(RelativeDirection.Forward), To(RelativeDirection.ForwardRight), To(RelativeDirection.ForwardLeft), To(RelativeDirection.ForwardLeft),
        To(RelativeDirection.ForwardLeft), To(RelativeDirection.ForwardLeft), To(RelativeDirection.BackwardLeft),
    ];

    /// <summary>
    /// Only offered to callers; the behaviour below does not apply it.
    /// </summary>
    public int DamageAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Nothing();

    private static PathDefinitionNode To(RelativeDirection direction) => new() { Direction = direction, AddToPath = true };
}

/// <summary>Pulls somebody from two tiles away, and hits them whether they come or not.</summary>
public sealed class GetOverHereAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.CustomRange(2), RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsAtRange),
    AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.PullUnit(DSL.Caster, DSL.Target) + Hit(DSL.Target, DmgDamage(abilityState));
}

/// <summary>Pushes the target and takes at most a part of its health, past its armour.</summary>
public sealed class HolyBoltAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var most = DSL.PercentageOf(DSL.StatAmount(DSL.Target, StatType.Health), Constant(Const.hpPct));
        // The cap is a share of the target's health: with 40 health and an hpPct of 25 it is 10,
        // so a maxDmg of 30 takes 10 and a maxDmg of 6 takes 6.
        return DSL.PushUnit(DSL.Caster, DSL.Target)
            & Hit(DSL.Target, Variable(Var.maxDmg, abilityState), new() { BypassArmor = true, CappedAmountFormula = most });
    }
}

/// <summary>Drives the target away from where it falls, and stays there.</summary>
public sealed class MeteoriteAbility() : ADeprecatedActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var struck = DSL.Units(DSL.Target, unique: true, onlyAlive: true);
        // Sorted from near to far, so the last tile is the farthest from the caster: of free
        // neighbours at distances 1, 2 and 3 it is the one at 3.
        var farthest = DSL.Last(DSL.SortByDistance(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster));
        // The spawn needs the tile to be clear, so it follows the push and the settling of deaths.
        // If the struck unit survives and stays, nothing is spawned. The new object belongs to the
        // environment player, not to the caster.
        return HitWithAbility(struck, MinMaxDamage(abilityState), DamageType.Physical)
            & DSL.PushToPrioritizedTiles(DSL.Caster, struck, farthest, knockbackDamage: true)
            & DSL.Kill(DSL.Caster, DSL.DeadUnits(DSL.Target))
            & DSL.Spawn(
                DSL.EnvironmentPlayer(), DSL.CanAddUnit(DSL.Target), Config.GetStringConstant(Const.unitId),
                new() { OverrideStats = [Stat(StatType.Health, StatPart.Initial, Var.objectHp, abilityState)] });
    }
}
