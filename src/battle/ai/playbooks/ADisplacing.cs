
namespace KalnBattle.AI;

/// <summary>Base of playbooks that displace the target which would lose the most by its new tile. When no target would lose anything, a second strategy chooses the target.</summary>
public abstract class ADisplacingPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType) where TAbility : class
{
    protected sealed override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        GenerateBucketWithMultipleStrategies([new(GenerateStrategy1Action, 2), new(GenerateStrategy2Action, 1)], caster, casterPosition);

    private BucketAction<UnitAction>? GenerateStrategy1Action(IEntity caster, IEntity tile) =>
        GetTargetWithBiggestUtilityDiffOnDisplace(caster, tile, DisplacementTiles) is { } displaced
            ? GenerateAction(tile, displaced.Target, displaced.TileUtilityDiff)
            : null;

    protected abstract BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile);

    /// <summary>The tiles where the target may end, for the caster's tile and the target. They lie behind the target unless the ability moves it otherwise.</summary>
    protected virtual Func<IEntity, IEntity, List<IEntity>> DisplacementTiles => GetPushableTiles;
}
