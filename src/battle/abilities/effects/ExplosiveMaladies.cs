namespace KalnBattle;

/// <summary>Adds hits to the ranged attacks of adjacent friends.</summary>
public sealed class ExplosiveMaladies_ExtraRangedAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithRangedWeapons(AdjacentFriends);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksFromAfar, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}

/// <summary>Adds hits to the melee attacks of adjacent friends of chaos.</summary>
public sealed class ExplosiveMaladies_ExtraMeleeAttackEffect() : AddedHitsEffect(TriggeredAbilityType.ExplosiveMaladies)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(AdjacentFriends, UnitTrait.Chaos);

    protected override EffectAdditionalHits? AddedHits =>
        Hits(OwnerAttacksInMelee, Variable(Var.extraDmg), Config.GetAffectedDamageProfile(), Constant(Const.nrOfHits), forceOverkill: true);
}
