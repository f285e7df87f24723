namespace KalnBattle;

/// <summary>When an enemy dies that is not mechanical, a unit of the owner's side may appear in its place. Deaths of these units have no such effect.</summary>
public sealed class HostOfPlaguesAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var unitId = Config.GetStringConstant(Const.unitId);
        return DSL.If(
            !DSL.IsUnitWithId(DSL.Target, unitId) & DSL.AreEnemies(DSL.Owner, DSL.Target) & !DSL.HasTrait(DSL.Target, UnitTrait.Mechanical)
            & DSL.Maybe(Constant(Const.chance)) & DSL.IsDead(DSL.Target),
            DSL.Spawn(DSL.Owner, DSL.CanAddUnit(DSL.MainTileOfUnits(DSL.Target)), unitId, SummonOptions(abilityState)));
    }
}
