using KalnCore;

namespace KalnBattle.AI;

/// <summary>Pulls the target that would lose the most by its new tile. When the normal attack has no target, any target will do.</summary>
public abstract class APullPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : ADisplacingPlaybook<TAbility>(activeAbilityType) where TAbility : class
{
    protected override BucketAction<UnitAction>? GenerateStrategy2Action(IEntity caster, IEntity tile) =>
        !EnemyCouldBeDamagedWithNormalAttack(caster) && GetEligibleTargetsEntities(caster, tile) is [var first, ..]
            ? GenerateAction(tile, first, Fix64.Zero)
            : null;

    protected override Func<IEntity, IEntity, List<IEntity>> DisplacementTiles => GetTileBetweenIfWillPullFromTile;

    private List<IEntity> GetTileBetweenIfWillPullFromTile(IEntity casterTile, IEntity target) => GetEmptyOrSteppableTiles(Query.GetPullTiles(casterTile, target));
}
