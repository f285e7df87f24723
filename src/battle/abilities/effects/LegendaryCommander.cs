/*
 * Two bonuses for friends that attack the unit holding the effect, one of damage and one of hits.
 * The hits effect checks a persistent list before it grants its bonus, adds the attacker to that
 * list when the attack event comes, and clears the entries on revert.
 */
namespace KalnBattle;

public sealed class LegendaryCommander_ExtraDamageEffect : ALegendaryCommander_BaseEffect
{
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), FriendAttacksOwner) with { AbilityOrEffect = null };
}

/// <summary>Gives friends extra hits against enemies next to the commander. Each friend gets them once for each enemy.</summary>
public sealed class LegendaryCommander_ExtraHitsEffect : ALegendaryCommander_BaseEffect
{
    protected override TargetsSelector Targets => base.Targets & DSL.AdjacentUnits(DSL.Owner, unique: true);
    protected override EffectBonus? AttackHits => Plus(Variable(Var.nrOfHits), IsValidAttack & !IsCasterMarked, by: DSL.Owner);

    /// <summary>
    /// Normal attacks get no extra hits, and neither does DeathToTheFalseSovereign when a normal
    /// attack triggered it.
    /// </summary>
    private AbilityTrigger IsValidAttack =>
        FriendAttacksOwner & !IsNormalAttack &
        !(DSL.CurrentAbilityIs(TriggeredAbilityType.DeathToTheFalseSovereign) & DSL.TriggeringAbilityIsNormalAttack());

    // Whether the attacker has had its extra hits against this enemy, which the commander's persistent data record.
    private AbilityTrigger IsCasterMarked =>
        DSL.IsInPersistentDataList(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Owner), DSL.EntityId(DSL.Caster));

    /// <summary>
    /// Shares IsValidAttack with the bonus, so an attack that can't get the hits does not use up
    /// the attacker's mark.
    /// </summary>
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & IsValidAttack;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetMarkCasterBehaviour();

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ExecuteBehaviour(GetClearAllMarkedAttackersBehaviour(), owner, target, effect);

    /// <summary>
    /// Needs the same arguments as IsCasterMarked, or the mark is not found. The pair of ids is
    /// what counts: a friend marked against one enemy still gets its hits against another.
    /// </summary>
    private AbilityBehaviour GetMarkCasterBehaviour() =>
        DSL.AddToPersistentDataList(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Owner), DSL.EntityId(DSL.Caster));

    /// <summary>
    /// No attacker id is given here, so the clearing covers the whole list of that one enemy.
    /// </summary>
    private AbilityBehaviour GetClearAllMarkedAttackersBehaviour() =>
        DSL.ClearPersistentData(TriggeredAbilityType.LegendaryCommander, SourceUnit, DSL.EntityId(DSL.Target));
}
