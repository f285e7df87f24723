using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

[Shows(EffectType.CordClaw_AdditionHits)]
public sealed class CordClaw_AdditionHitsEffectVisuals : AdditionalHitsVisuals
{
    public float Delay = 0.3f;

    protected override IEnumerator ReceiveEffectInternal() { yield break; }
    protected override IEnumerator LoseEffectInternal() { yield break; }

    protected override IEnumerator Hit(List<GroupMessage> damage)
    {
        // The place is read first, because a target that dies from the first hit has none any more.
        var place = Utils.Board.Tiles.Get(damage[0]);
        yield return Utils.Flow.Wait.WaitForSeconds(Delay);
        foreach (var hit in damage)
        {
            this.ShowAt(place, "slash", Element.Steel);
            Utils.Flow.Execute.ExecuteMessage(hit);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
    }
}
