
/*
 * Puts two damage effects on the target and, unless it is immune, ties it to one adjacent friend
 * of the caster by taunts in both directions. The dynamic targeting rule makes sure beforehand
 * that such a friend is there.
 */
namespace KalnBattle;

/// <summary>Weakens the target, and forces it and a friend of the caster next to it to fight each other.</summary>
public sealed class MindControlAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // One friend who is not steppable is enough. None means that nothing speaks against the
        // target; returning the rule names it as the reason for refusal.
        foreach (var unit in BattleQuery.GetAdjacentUnits(targetTiles, friendsOf: caster))
            if (!unit.IsSteppable())
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var turns = DSL.TurnsFromRounds(2);
        var friends = DSL.Attackable(DSL.AdjacentFriends(DSL.Owner, DSL.Target, unique: true));
        // The friend that comes first by health. Cached, as the tag, the check and both bonds must
        // mean the same unit.
        var taunter = DSL.Cache(DSL.First(DSL.SortByFormula(friends, DSL.StatAmount(DSL.ActiveTarget, StatType.Health)), 1));
        var taunt = DSL.AddBondEffect(EffectType.Taunted_OnlySpecificTargets, AbilityStateReference, DSL.Caster, DSL.Target, taunter, turns)
            & DSL.AddBondEffect(EffectType.MindControl_Taunter, AbilityStateReference, DSL.Caster, taunter, DSL.Target, turns);
        // Targeting asks for a friend who is not steppable, but the taunter must be attackable. So
        // it can still be empty, and then no bond is made.
        Execute(
            AddEffect(EffectType.MindControl_OutoingDamageReduction, DSL.Target, turns)
            & AddEffect(EffectType.MindControl_IncomingDamageBonus, DSL.Target, turns)
            & DSL.If(!DSL.HasTrait(DSL.Target, UnitTrait.Immune), DSL.Inform(TagKey.Custom_Unit_Id, taunter) & DSL.If(taunter, taunt)),
            entities);
    }
}
