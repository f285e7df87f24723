/*
 * Links units next to both sides in a chain of damage transfer bonds just before the owner's
 * ability runs.
 */
namespace KalnBattle;

public sealed class HazeOfCorruption_TargetFinderAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreUnitAbility) & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var candidates = DSL.Damageable(DSL.AdjacentEnemies(DSL.Owner, unique: true) & DSL.AdjacentFriends(DSL.Target, unique: true));
        var behaviour = DSL.Nothing();
        var source = DSL.Target;
        foreach (var unit in DSL.PickRandomly(candidates, 2).SelectUniqueUnits(entities))
        {
            var next = DSL.Entity(unit);
            behaviour += DSL.AddBondEffect(EffectType.HazeOfCorruption_DamageTransfer, AbilityStateReference, source, next, DSL.Owner, DSL.One);
            // The next bond starts at this unit: with picks A and B, the chain is target to A,
            // then A to B. Without candidates nothing happens.
            source = next;
        }
        return behaviour;
    }
}
