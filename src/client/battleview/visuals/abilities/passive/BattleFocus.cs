using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit steps aside and leaves an image of itself for a moment.</summary>
[Shows(TriggeredAbilityType.BattleFocus), Shows(EffectType.BattleFocus)]
public sealed class BattleFocusVisuals : StyledPassiveVisuals
{
    protected override bool IsAlwaysSeen => OwnMoves().Count > 0;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "dust");
        this.ShowThingAt(Caster, "focus", Element, 0.6f);
        SpawnAfterImage.Of(Caster, Element)?.SpawnSingleAfterImage();
        yield break;
    }
}
