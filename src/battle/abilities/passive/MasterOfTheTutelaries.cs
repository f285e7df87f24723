/*
 * Works in two passes: a psychic attack on an enemy queues this same ability with a delay, and the
 * delayed run, which arrives as Custom, does the summoning.
 */
namespace KalnBattle;

/// <summary>Psychic attacks on enemies spawn a unit next to the owner. The spawned unit attacks at once.</summary>
public sealed class MasterOfTheTutelaries_SummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.HasEffect(DSL.Owner, EffectType.MasterOfTheTutelaries) & DSL.AreEnemies(DSL.Owner, DSL.Target)
        & !DSL.IsObjectOrSteppable(DSL.Target) & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic);

    /// <summary>
    /// Without the check for Custom, the delayed run would queue itself again and never reach
    /// Summon.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom ? Summon(abilityState) : DSL.TriggerAbilityDelayed(DSL.Owner, AbilityType);

    private AbilityBehaviour Summon(AbilityState abilityState)
    {
        var unitId = Config.GetStringConstant(Const.unitId_2);
        var free = DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner));
        // Free tiles from which the new unit could attack come first; if there are none, a free
        // adjacent tile is drawn regardless of reach.
        var tile = DSL.PickRandomly(DSL.TilesUnitCanAttackFrom(free, DSL.Owner, unitId).Otherwise(free), 1);
        return DSL.KillDeadUnits(DSL.Killer(DSL.ActiveTarget), DSL.Children(DSL.Owner))
            & DSL.RemoveEffect(DSL.AllAliveUnits(), EffectType.TwyrraOstelle_JustSummonedEffect)
            & DSL.Spawn(DSL.Owner, tile, unitId, SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState) with
            {
                Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            });
    }
}
