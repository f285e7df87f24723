/*
 * Picks one blessing per turn from the number of turns the caster has started, and gives it to a
 * group chosen at that moment. A matching visual effect goes to the caster alone.
 */
namespace KalnBattle;

/// <summary>Gives the owner and its friends one of three blessings in each turn: fire, stone or wind.</summary>
public sealed class SereneUnifierAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn() & DSL.OwnerIsCaster;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var beside = DSL.AdjacentFriends(DSL.Caster, unique: true);
        // Adjacent friends are subtracted because the group already holds them; a Vuo unit next to
        // the caster would otherwise be in it twice.
        var further = DSL.SurroundingFriends(DSL.Caster, Constant(Const.range), unique: true) - beside;
        var group = beside + DSL.Caster + DSL.UnitsFromFaction(further, UnitFaction.Vuo);
        var round = DSL.TurnsFromRounds(1);
        return DSL.If(
                IsTurnOf(0),
                DSL.AddStaticStatModifierEffect(
                    group, EffectType.SereneUnifierStormOfFire, StatType.Attack, Variable(Var.extraDmg, abilityState), round))
            + DSL.If(IsTurnOf(1), DSL.AddEffect(EffectType.SereneUnifierSenseOfStone, AbilityStateReference, DSL.Caster, group, round))
            + DSL.If(
                IsTurnOf(2),
                DSL.AddStaticStatModifierEffect(
                    group, EffectType.SereneUnifierZephyrsGrace, StatType.Movement, Constant(Const.extraMovement), round))
            + Show(0, EffectType.SereneUnifierStormOfFire_Visual)
            + Show(1, EffectType.SereneUnifierSenseOfStone_Visual)
            + Show(2, EffectType.SereneUnifierZephyrsGrace_Visual);

        // Compares the remainder of the turn count divided by 3 with the blessing's number. Turn 3
        // leaves 0 (fire), turn 4 leaves 1 (stone), turn 5 leaves 2 (wind).
        AbilityTrigger IsTurnOf(int blessing) => DSL.Modulo(DSL.PlayerTurnsStarted(DSL.Caster), DSL.Direct(3), DSL.Direct(blessing));

        AbilityBehaviour Show(int blessing, EffectType effect) =>
            DSL.If(IsTurnOf(blessing), DSL.AddEffect(effect, AbilityStateReference, DSL.Caster, DSL.Caster, round));
    }
}
