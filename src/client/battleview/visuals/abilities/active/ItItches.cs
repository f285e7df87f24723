using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>They tear themselves off, and push away who stood there.</summary>
[Shows(ActiveAbilityType.ItItches)]
public sealed class ItItchesVisuals : StyledAbilityVisuals
{
    private const float PushTime = 0.3f;

    protected override IEnumerator Show()
    {
        Utils.Effects.Camera.PlayDefaultCameraShake();
        Push();
        yield return Utils.Flow.Wait.WaitForSeconds(PushTime);
        // Whoever cannot give way is hurt, and so is whoever stands behind him.
        yield return Blow(Gesture.Lie);
        // Each bites whoever stood in his place as soon as he has come out of the ground.
        var bites = Utils.Stream.Messages.GetMessagesByEntity(GetGroupMessage(GroupType.Ability_Summon)?.GetGroupMessages(GroupType.User_UseAbility) ?? []);
        yield return Summon(then: arrival =>
        {
            if (Utils.Board.Units.Get(arrival) is { IsDisposed: false } newcomer && !Caster.IsNullOrDisposed()) newcomer.LookAt(Caster);
            return Utils.Flow.Execute.ExecuteAndWaitForMessagesByEntityId(bites, arrival.EntityId);
        });
    }
}
