/*
 * A friend's death next to the owner can make the owner flee: the trigger selects the deaths that
 * count, and the behaviour sets the number of rolls and their chance.
 */
namespace KalnBattle;

public sealed class BattleFatigueAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable)
        & DSL.AreFriends(DSL.Target, DSL.Owner) & !DSL.HasEffect(DSL.Owner, EffectType.IgnoreBattleFatigue) & !DSL.IsObjectOrSteppable(DSL.Target)
        & DSL.OwnerIsAlive();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var times = DSL.ConditionalAmount(DSL.TriggeringAbilityIs(ActiveAbilityType.BringerOfDespair), DSL.Two, DSL.One);
        var chance = DSL.ConditionalAmount(DSL.TargetIsOverkilled(), Constant(Const.chance_2), Constant(Const.chance));
        var flee = DSL.Inform(new OrderedDictionary<TagKey, IAmountFormula>
            {
                { TagKey.Killed_Unit_Id, DSL.EntityId(DSL.Target) }, { TagKey.Attacker_Id, DSL.EntityId(DSL.Actor) },
            })
            + DSL.Flee(DSL.Owner, DSL.Actor, DSL.Target, TriggeredAbilityType.BattleFatigue, DSL.KillingDamageProfile(DSL.Target));
        // The flag is checked inside the repeat, so a unit that fled on the first roll does not
        // flee again. With an even chance, two rolls make it flee in 75 of 100 cases.
        return DSL.Repeat(DSL.If(DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Fled), DSL.Maybe(flee, chance)), times);
    }
}
