
namespace KalnBattle.AI;

/// <summary>Calls dragonlings when no friendly one is on the board, from a position that covers many enemies and few friends.</summary>
public abstract class ADragonCryPlaybook(ActiveAbilityType activeAbilityType) : Playbook<DragonCryAbility>(activeAbilityType)
{
    private const int UtilityPerUnit = 100, CryUtility = 50;

    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        if (Ability.FriendlyDragonlingsOnBoard().SelectUniqueUnits(new AbilityEntities(caster: caster)).Count > 0) return new();
        var (unit, tiles) = (DSL.Entity(caster), DSL.Entities(casterPosition.Tiles ?? []));
        int surplus = DSL.Enemies(unit, tiles).SelectUniqueUnits().Count - DSL.Friends(unit, tiles).SelectUniqueUnits().Count;
        int distance = Query.GetDistance(caster.GetMainTile(State), casterPosition.MainTile);
        return GenerateBucket(casterPosition, caster, surplus * UtilityPerUnit - distance + CryUtility, minUtility: 0);
    }
}
