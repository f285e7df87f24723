namespace KalnBattle;

/// <summary>Bonds the owner to the unit that is the first in the line of its parents: damage to the owner hits that unit, too.</summary>
public sealed class LifeBondAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var parent = DSL.Parent(DSL.Owner, root: true);
        return DSL.If(parent, DSL.AddBondEffect(EffectType.LifeBond_Damage, AbilityStateReference, DSL.Owner, DSL.Owner, parent));
    }
}
