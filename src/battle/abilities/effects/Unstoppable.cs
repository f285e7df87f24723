namespace KalnBattle;

/// <summary>Base of effects that, besides their bonuses, make their targets unstoppable.</summary>
public abstract class UnstoppableEffect(AbilityOrEffect sourceAbility) : BonusEffect(sourceAbility)
{
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.AddTrait(target, UnitTrait.Unstoppable, isTemporary: true);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        OperationProcessor.RemoveTrait(target, UnitTrait.Unstoppable, isTemporary: true);
}
