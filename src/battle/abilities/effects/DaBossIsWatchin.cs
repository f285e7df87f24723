namespace KalnBattle;

/// <summary>Friends beside the boss hit harder and do not tire.</summary>
public sealed class DaBossIsWatchinEffect() : BonusEffect(TriggeredAbilityType.DaBossIsWatchin)
{
    protected override TargetsSelector Targets => AdjacentFriends;
    protected override EffectBonus? AttackDamage => PercentMore(Constant(Const.extraDmgPct), DSL.OwnerIsActor);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);
}
