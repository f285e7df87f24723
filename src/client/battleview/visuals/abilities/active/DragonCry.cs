/*
 * Hatches the eggs one after another, then lets the caster's armour change and sends a blessing to
 * each of the young.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>Eggs hatch at a roar. Then armour is transferred from the caster to his young.</summary>
[Shows(ActiveAbilityType.DragonCryRed, ActiveAbilityType.DragonCryBlue, ActiveAbilityType.DragonCryGreen, ActiveAbilityType.DragonCryBlack)]
public sealed class DragonCryVisuals : StyledAbilityVisuals
{
    private List<GroupMessage> Eggs => GetGroupMessages(GroupType.Ability_Power);

    protected override IEnumerator TurnToAim() => Eggs is { Count: > 0 } eggs
        ? Utils.Actions.Rotate.WaitForCasterRotationTowards(Utils.Board.Geometry.GetUnitsCenter(eggs)) : base.TurnToAim();

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "ring", 1.6f);
        yield return Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(Eggs);
        // Taken after the hatching but before any armour message below is executed, because it
        // asks for the changes that still remain.
        var young = GetRemainingArmorChangingUnits().Where(unit => unit != Caster).ToList();
        ExecuteChangeStatMessages(RootGroup.EntityId);
        if (young.Count == 0) yield break;
        yield return Utils.Actions.Rotate.WaitForCasterRotationTowards(young);
        // Each unit's own change is executed in the callback, not together with the caster's.
        yield return this.Send([.. young.Select(unit => ((IBoardElementView)unit, "bless"))], Element, unit => ExecuteChangeStatMessages(unit.EntityId));
    }
}
