namespace KalnBattle;

/// <summary>The owner takes extra damage from psychic attacks of the bonded unit. The damage rises with each psychic attack on the owner, and each time that it is pinned.</summary>
public sealed class NeuroparasiteEffect() : ABondEffect(TriggeredAbilityType.Neuroparasite, UnitEffectType.Negative)
{
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => EffectBonus.ForAddition(
        DSL.OwnerIsTarget & DSL.AreEqual(DSL.Actor, BondedEntity) & DSL.DamageProfileIs(DamageProfileType.Psychic),
        DSL.Multiply(DSL.Direct(Config.GetVariableForLevel(Var.extraDmg, abilityState)), DSL.EffectLevel(DSL.Effect)), DSL.Effect, SourceAbility);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType switch
        {
            EventTriggerType.PreEffectAdded => React(DSL.OwnerIsTarget & DSL.TriggeringEffectIs(EffectType.Pinned), Grow(effect)),
            EventTriggerType.Attack => React(DSL.OwnerIsTarget & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic), Grow(effect)),
            _ => base.CreateHandleTriggerAbilitiesInternal(entities, effect, triggerType),
        };

    private AbilityBehaviour Grow(IEntity effect) => DSL.IncreaseEffectLevel(DSL.Entity(effect), max: Variable(Var.buffMaxLevel));
}
