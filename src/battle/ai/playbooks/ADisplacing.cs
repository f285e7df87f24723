
namespace KalnBattle.AI;

/// <summary>Displaces whom it costs most, or else does what the ability has besides.</summary>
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

    /// <summary>Where the target may end when the caster acts from that tile; pushed away unless the ability does otherwise.</summary>
    protected virtual Func<IEntity, IEntity, List<IEntity>> DisplacementTiles => GetPushableTiles;
}
