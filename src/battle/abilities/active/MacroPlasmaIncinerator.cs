/*
 * Lays a one-round effect on an area and another on the owner, and leaves the shooting to these
 * effects, since ExecuteBehaviour itself strikes nobody.
 */
namespace KalnBattle;

/// <summary>Keeps an area under fire, and shoots at enemies that move there.</summary>
public sealed class MacroPlasmaIncineratorAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowObscuredTarget | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Starts from the triangle of DaemonicOrdnanceAbility and keeps walkable tiles at most one
    /// elevation step from the target.
    /// </summary>
    public TargetsSelector GetTargetAreaTiles() =>
        DSL.TilesOnSameElevation(DSL.Target, DSL.Walkable(DaemonicOrdnanceAbility.GetMachineTargetArea(DSL)), allowedDifference: 1);

    /// <summary>
    /// Both effects need equal durations, so that area and shooter end together.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.MacroPlasmaIncinerator_Tile, GetTargetAreaTiles(), DSL.TurnsFromRounds(1))
        & AddEffect(EffectType.MacroPlasmaIncinerator_AutoAttack, DSL.Owner, DSL.TurnsFromRounds(1)),
        entities);
}
