namespace KalnBattle;

/// <summary>As long as the owner is alive, the unit that spawned it can spawn more units, at a greater range.</summary>
public sealed class ListenUpMaggotsEffect() : BaseEffect(TriggeredAbilityType.ListenUpMaggots)
{
    private static readonly AbilityConstantType[] _raised = [Const.range, Const.nrOfSummons];

    protected override AbilityTrigger ActiveWhen => DSL.IsAlive(DSL.Owner);
    protected override TargetsSelector Targets => DSL.Units(DSL.Parent(DSL.Owner), unique: true, UnitSelectionType.Any);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, 1);
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) => Change(target, -1);

    private void Change(IEntity target, int sign)
    {
        foreach (var constant in _raised)
            OperationProcessor.AddUnitActiveAbilityModification(target, new((AbilityConstantType?)constant), sign * Config.GetNumberConstant(constant));
    }
}
