using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>New units tear themselves off the caster and push away the units that stand there.</summary>
[Shows(ActiveAbilityType.ItItches)]
public sealed class ItItchesVisuals : StyledAbilityVisuals
{
    private const float PushTime = 0.3f;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayDefaultCameraShake();
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(PushTime);
        // A unit that can't be pushed is hurt, and so is the one behind it.
        yield return Blow(Gesture.Lie);
        // Each new unit bites the one whose place it has taken, as soon as it has appeared.
        var bites = Utils.Stream.Messages.GetMessagesByEntity(GetGroupMessage(GroupType.Ability_Summon)?.GetGroupMessages(GroupType.User_UseAbility) ?? []);
        yield return Summon(then: arrival =>
        {
            if (Utils.Board.Units.Get(arrival) is { IsDisposed: false } newcomer && !Caster.IsNullOrDisposed()) newcomer.LookAt(Caster);
            return Utils.Flow.Execute.ExecuteAndWaitForMessagesByEntityId(bites, arrival.EntityId);
        });
    }
}
