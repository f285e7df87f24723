/*
 * A normal attack by the owner triggers a spawn on the most useful free tile beside the target, as
 * long as the limit allows, and the new unit then attacks from where it stands.
 */
namespace KalnBattle;

/// <summary>Spawns a hound next to the target of the owner's normal attack. The hound attacks as well.</summary>
public sealed class DovozHoundSummonUnitAbility : BaseTriggeredAbility
{
    /// <summary>
    /// An owner that dies in its attack still gets its hound.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var tiles = DSL.SortTilesByUtilityForSummon(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), UtilityType.Tile, DSL.Caster);
        // The living hounds of all the owner's friends count, not just its own: with a limit of 2,
        // two hounds called by others block this one.
        return DSL.If(
            !DSL.AmountIsEqualOrGreater(DSL.UnitsWithId(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), GetSummonId()), Constant(Const.maxSummons)),
            DSL.Spawn(
                DSL.Owner, DSL.First(tiles, 1), GetSummonId(),
                SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) }));
    }
}
