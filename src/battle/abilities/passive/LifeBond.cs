namespace KalnBattle;

/// <summary>Ties the life of the first in the line of its parents to that of the owner.</summary>
public sealed class LifeBondAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var parent = DSL.Parent(DSL.Owner, root: true);
        return DSL.If(parent, DSL.AddBondEffect(EffectType.LifeBond_Damage, AbilityStateReference, DSL.Owner, DSL.Owner, parent));
    }
}
