/*
 * Leaves effects on casters, units and tiles that record who will strike and where; the later
 * strikes are not carried out here. Usually a pending-attack effect goes on the caster and a
 * pending-target effect on the area. The abilities with an area get it from one public selector
 * method, which their own execution uses too. TheWailingDoom holds the flow for its two variants,
 * which supply GetArea and may narrow GetAffectedTiles.
 */
namespace KalnBattle;

// Abilities that announce a strike: it comes at the start of the attacker's next turn.

/// <summary>Aims at an enemy, who cannot hide from it any more.</summary>
public sealed class SeekerMissileFrequencyLockAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Not used by the execution below, which deals no damage. The flag is handed on to
    /// MinMaxDamage.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>
    /// The target and the caster each get a bond effect: one marks the enemy, the other sits on the
    /// caster and refers to that enemy.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.Lumivex, DSL.Target, DSL.TurnsUntilEndOfCurrentPlayersNextTurn())
        & AddBondToCaster(EffectType.SeekerMissileFrequencyLock_Target, DSL.Target)
        & DSL.AddBondEffect(EffectType.SeekerMissileFrequencyLock_Aiming, AbilityStateReference, DSL.Caster, DSL.Caster, DSL.Target),
        entities);
}

/// <summary>Pins down the enemies in an area in front of the caster, which it strikes later.</summary>
public sealed class TheLanternAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.AllowSteppableUnit | TargetingRule.CasterHas7Tiles),
    AbilityAttackType.Others)
{
    /// <summary>The circle around the target, and the tiles that lead to it from the caster.</summary>
    public TargetsSelector GetTilesForTargetAreaFromTargetTile()
    {
        // The intersection keeps tiles that are near the target and also touch the caster, which
        // closes the gap between the caster and the circle.
        var atCaster = DSL.SurroundingTiles(DSL.Target, includeCenter: false, 2) & DSL.SurroundingTiles(DSL.CasterTiles, includeCenter: false);
        // The circle and the connecting tiles can overlap, so Unique is needed to keep a tile from
        // receiving the pending effect twice.
        return DSL.Unique(DSL.Tiles(DSL.Target) + DSL.SurroundingTiles(DSL.Target, includeCenter: false) + atCaster);
    }

    /// <summary>
    /// Supplies the answer for the TargetMatchesDynamicRule flag in the constructor; None means
    /// that the tile is accepted.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsValidCenterTileForTargetArea(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>Straight ahead of one of the caster's tiles there is just one tile between.</summary>
    private bool IsValidCenterTileForTargetArea(List<IEntity> casterTiles, IEntity? tile)
    {
        var aroundCaster = BattleQuery.GetAdjacentTiles(casterTiles);
        // For a caster of a centre and six tiles around it, a tile two steps straight out from a
        // corner shares one neighbour with the caster's surroundings. Two steps out between
        // corners it shares two, and directly beside the caster at least two, so on open ground
        // both are refused.
        return new List<IEntity>(BattleQuery.GetAdjacentTiles(tile)).FindAll(aroundCaster.Contains).Count == 1;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // One selector serves the tile markers and the pinning, so the pinned enemies are those
        // standing in the marked area.
        var area = GetTilesForTargetAreaFromTargetTile();
        Execute(
            AddEffect(EffectType.TheLantern_PendingTarget, area)
            & AddEffect(EffectType.Pinned, DSL.Enemies(DSL.Caster, DSL.Units(area, unique: true)))
            & AddEffect(EffectType.TheLantern_PendingAttack, DSL.Caster),
            entities);
    }
}

/// <summary>Burns an area in front of the caster now, and strikes it again later. Places of first aid are spared.</summary>
public abstract class TheWailingDoom(EffectType pendingAttack, EffectType pendingTarget) : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(1), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.CasterHas7Tiles),
    AbilityAttackType.Others)
{
    /// <summary>
    /// The middle tile of the seven, which CasterHas7Tiles in the targeting options guarantees.
    /// Directions are measured from here and not from the tile nearest to the target.
    /// </summary>
    protected TargetsSelector Centre => DSL.CenterTiles(DSL.CasterTiles);
    protected IVectorFormula Ahead => DSL.DirectionTo(Centre, DSL.Target);

    /// <summary>
    /// Overrides should build on this result, as the sweeping variant does, or the first aid tiles
    /// lose their exemption.
    /// </summary>
    public virtual TargetsSelector GetAffectedTiles() => DSL.EntitiesWithoutEffects(GetArea(), [EffectType.FirstAidHeal]);

    /// <summary>
    /// The raw shape, before first aid tiles are removed.
    /// </summary>
    protected abstract TargetsSelector GetArea();

    /// <summary>
    /// Without this check a target between two directions would be allowed, and Ahead would not be
    /// a clear line for the area.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsStraightAhead(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>Between two directions a tile touches two of the caster's.</summary>
    private bool IsStraightAhead(List<IEntity> casterTiles, IEntity? target) =>
        new List<IEntity>(BattleQuery.GetAdjacentTiles(target)).FindAll(casterTiles.Contains).Count == 1;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Unique, so that a unit covering several burning tiles is struck once.
        var enemies = DSL.Enemies(DSL.Caster, DSL.Units(GetAffectedTiles(), unique: true));
        // The fire, the strike and the pending marker all go through GetAffectedTiles, so the
        // later strike covers the area that burns now.
        Execute(
            AddEffect(EffectType.Fire, GetAffectedTiles())
            & Strike(enemies, MinMaxDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Flame))
            & AddEffect(pendingAttack, DSL.Caster)
            & AddEffect(pendingTarget, GetAffectedTiles()),
            entities);
    }
}

/// <summary>
/// Covers two parallel lanes that start at the target and at its clockwise neighbour.
/// </summary>
public sealed class TheWailingDoomStrikesAbility()
    : TheWailingDoom(EffectType.TheWailingDoomStrikes_PendingAttack, EffectType.TheWailingDoomStrikes_PendingTarget)
{
    /// <summary>Two lines side by side.</summary>
    public TargetsSelector GetAreaTiles()
    {
        // Turning around the centre gives a tile that also borders the caster, so both lanes start
        // at its edge.
        var side = DSL.NextTileClockwise(DSL.Target, Centre);
        // The subtraction applies to the whole sum, so the caster's own tiles are removed from
        // both lanes.
        return DSL.Tiles(DSL.Target) + GetTilesBehind(DSL.Target) + side + GetTilesBehind(side) - DSL.CasterTiles;
    }

    protected override TargetsSelector GetArea() => GetAreaTiles();

    /// <summary>
    /// Both lanes use Ahead, the direction from centre to target, which keeps them parallel. Each
    /// ends by itself at a blocker, so an obstacle in one does not shorten the other.
    /// </summary>
    private TargetsSelector GetTilesBehind(ITargetsSelector tile) =>
        DSL.TilesBehindInLine(tile, Ahead, new TilesBehindInLineSettings(untilBlocker: true, changePositionPerTile: true));
}

/// <summary>
/// Covers a diamond that opens from the caster's centre towards the target.
/// </summary>
public sealed class TheWailingDoomSweepsAbility()
    : TheWailingDoom(EffectType.TheWailingDoomSweeps_PendingAttack, EffectType.TheWailingDoomSweeps_PendingTarget)
{
    private const int SideLength = 3;

    /// <summary>
    /// The shape is laid out from the centre tile, so the caster's own tiles must be taken out or
    /// it would burn itself.
    /// </summary>
    public TargetsSelector GetConeTiles() => DSL.TilesInDiamondShape(Centre, Ahead, DSL.Direct(SideLength)) - DSL.CasterTiles;

    /// <summary>Only those that the caster sees.</summary>
    public override TargetsSelector GetAffectedTiles() => DSL.Unobscured(DSL.Caster, base.GetAffectedTiles());

    protected override TargetsSelector GetArea() => GetConeTiles();
}

/// <summary>
/// Marks the caster as both attacker and target of the later strike, so no tile is recorded at the
/// time of use.
/// </summary>
public sealed class TheWrathOfUlveshUnleashedAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.TheWrathOfUlveshUnleashed_PendingAttack, DSL.Caster) & AddEffect(EffectType.TheWrathOfUlveshUnleashed_PendingTarget, DSL.Caster),
        entities);
}

/// <summary>
/// Marks any chosen tile and the ring around it, with both effects bonded to the caster.
/// </summary>
public sealed class ValkyrieStrikeAbility() : AActiveAbility(TargetingOptions.AnyTileTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The ring leaves out its centre because the target tile carries the other effect; an area
    /// built from the pending target alone would have a hole.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddBondToCaster(EffectType.ValkyrieStrike_Effect, DSL.Target)
        & AddBondToCaster(EffectType.ValkyrieStrike_PendingTarget, DSL.SurroundingTiles(DSL.Target, includeCenter: false)),
        entities);
}

/// <summary>Begins a storm around the caster, which closes in from turn to turn.</summary>
public sealed class ZavrithsFirestormAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The effect goes on the main tile under the owner and not on the unit, so it is tied to that
    /// place. A unit on several tiles starts one circle, not one for each tile.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.ZavrithsFirestormFirstCircle, DSL.MainTileOfUnits(DSL.Owner), DSL.TurnsUntilEndOfCurrentPlayersNextTurn()), entities);
}
