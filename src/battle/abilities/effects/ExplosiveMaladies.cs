namespace KalnBattle;

/// <summary>For friends beside the unit who shoot.</summary>
public sealed class ExplosiveMaladies_ExtraRangedAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithRangedWeapons(AdjacentFriends);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksFromAfar, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

/// <summary>For friends of Chaos beside the unit.</summary>
public sealed class ExplosiveMaladies_ExtraMeleeAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksInMelee, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}
