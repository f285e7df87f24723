/*
 * Whenever a hero joins the first team, initially or during the battle, it gets a shield worth the
 * queried percentage of its maximum health.
 */
namespace KalnBattle;

/// <summary>Gives heroes of the first team the shield that the player has collected.</summary>
public sealed class EnvReinforcementShieldAbility : BattlefieldModifier
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.UnitAdded) | DSL.On(EventTriggerType.InitialMatchUnitAdded)) & DSL.IsHero(DSL.Actor) &
        DSL.IsInTeam(DSL.Actor, TeamId.Team1_Default);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var (_, _, percentage) = Query.GetReinforcementShield();
        var amount = DSL.PercentageOf(DSL.StatAmount(DSL.Actor, StatType.Health, StatPart.Maximum), percentage);
        // An amount of zero creates no shield. No duration is passed along.
        return DSL.If(amount, DSL.CreateShield(DSL.Actor, amount, friendly: true, null!, AbilityType));
    }
}
