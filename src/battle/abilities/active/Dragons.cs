/*
 * Builds the behaviours of boss breaths, of a cry that hatches eggs, and of a fire breath on a
 * single target. Each ability joins its steps with & in CreateBehaviour and returns the result
 * instead of executing it. The boss breaths share one recipe in their base class and differ in the
 * effect type that they supply.
 */
namespace KalnBattle;

// Abilities of dragons.

/// <summary>Hits all enemies in a cone before the platform of a boss, and leaves an effect on the ground.</summary>
public abstract class ABossBreathAbility()
    : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Needs no target, since the cone is laid out from the boss platform; this is why the ability
    /// can be a self-cast.
    /// </summary>
    public TargetsSelector ConeTiles() => DSL.TilesInConeShapeForBossPlatform();

    protected abstract EffectType TileEffectType();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Cached so that the hit and the ground effect work on the same tiles.
        var cone = DSL.Cache(ConeTiles());
        // Only the hit is narrowed to enemies; the effect goes on the whole cone, including tiles
        // without units.
        return Hit(DSL.Enemies(DSL.Caster, cone), DmgDamage(abilityState)) & DSL.AddEffect(TileEffectType(), AbilityStateReference, cone);
    }
}

public sealed class BossBreathDarknessAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Darkness;
}

public sealed class BossBreathFireAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Fire;
}

public sealed class BossBreathIceAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.Ice;
}

public sealed class BossBreathSpiderAbility : ABossBreathAbility
{
    protected override EffectType TileEffectType() => EffectType.SpiderWeb;
}

/// <summary>Lets the dragon's eggs hatch, whatever their colour, and gives all its armour to its young.</summary>
public sealed class DragonCryAbility()
    : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    private static readonly TriggeredAbilityType[] _eggs =
        [TriggeredAbilityType.DragonEggRed, TriggeredAbilityType.DragonEggGreen, TriggeredAbilityType.DragonEggBlue, TriggeredAbilityType.DragonEggBlack];

    public TargetsSelector FriendlyDragonlingsOnBoard() => FriendsWithId(Const.unitId_2);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var hatching = DSL.Nothing();
        // Each pass sends the trigger of one colour to the same units, so another colour needs
        // just one more entry in _eggs.
        foreach (var egg in _eggs) hatching &= DSL.TriggerAbility(FriendsWithId(Const.unitId), egg);
        // Dragonlings are selected by their own id and must be on the board by this step, so the
        // hatching has to stay in front.
        return hatching & DSL.StealArmor(DSL.Caster, [FriendlyDragonlingsOnBoard()], DSL.Caster, DSL.StatAmount(DSL.Caster, StatType.Armor));
    }

    /// <summary>
    /// Dead units are left out, and eggs and young are told apart by the configured id alone.
    /// </summary>
    private TargetsSelector FriendsWithId(AbilityConstantType id) =>
        DSL.UnitsWithId(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), Config.GetStringConstant(id));
}

/// <summary>Hits the unit on a tile, those around it less, and sets the tile on fire.</summary>
public sealed class FireBreathAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.True, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// A unit that covers several tiles is counted once.
    /// </summary>
    public (ITargetsSelector Targets, IAmountFormula Damage) TargetAndDamage(AbilityState abilityState) =>
        (DSL.Units(DSL.Target, unique: true), DmgDamage(abilityState));

    /// <summary>
    /// The caster's tile is taken out because the caster may stand next to the target. Friends are
    /// not filtered out here.
    /// </summary>
    public (ITargetsSelector Targets, IAmountFormula Damage) AdjacentTargetsAndDamage(AbilityState abilityState) =>
        (DSL.AdjacentTiles(DSL.Target) - DSL.CasterTile, Variable(Var.dmgToAdjacent, abilityState));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (target, damage) = TargetAndDamage(abilityState);
        var (around, lesserDamage) = AdjacentTargetsAndDamage(abilityState);
        // The fire is laid on the target tile alone, not on the tiles that take the lesser damage.
        return Hit(target, damage) & Hit(around, lesserDamage) & DSL.AddEffect(EffectType.Fire, AbilityStateReference, DSL.Target);
    }
}
