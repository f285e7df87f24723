/*
 * Reacts to the owner's normal attack by adding Fire to the attacked tiles, with WoundedStatEffect
 * deciding whether the owner is selected at all.
 */
namespace KalnBattle;

/// <summary>A wounded owner sets the tiles of its targets on fire.</summary>
public sealed class FireRageSetOnFireEffect : BaseEffect
{
    public override int Priority => 1000;

    protected override TargetsSelector Targets => WoundedStatEffect.OwnerIfWounded(DSL);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;

    /// <summary>
    /// The fire gets the state of the owner's FireRage ability, looked up through the DSL; the
    /// abilityState parameter is not used.
    /// </summary>
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddEffect(EffectType.Fire, DSL.AbilityState(DSL.Owner, TriggeredAbilityType.FireRage), DSL.TargetTiles);
}
