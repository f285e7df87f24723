/*
 * Two abilities split the work: the init ability hands the owner's effect to the OwnerEffect base,
 * while the kill ability gives a different effect to friends when the owner kills a hero.
 */
namespace KalnBattle;

/// <summary>When the owner kills a hero, its friends of the Hrossvinn faction get an effect.</summary>
public sealed class TaleOfTheWarriorBred_KillAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsActor & DSL.IsHero(DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        const UnitSelectionType alive = UnitSelectionType.OnlyAlive;
        // The owner is taken out because this effect is meant for the others only.
        var others = DSL.Friends(DSL.Owner, DSL.AllAliveUnits(), alive) - DSL.Owner;
        return DSL.AddEffect(
            EffectType.TaleOfTheWarriorBred_OtherHrossvinn, AbilityStateReference, DSL.Owner,
            DSL.UnitsFromFaction(others, UnitFaction.Hrossvinn, alive));
    }
}

public sealed class TaleOfTheWarriorBred_InitAbility() : OwnerEffect(EffectType.TaleOfTheWarriorBred_Owner);
