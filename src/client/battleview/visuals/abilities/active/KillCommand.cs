using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The units turn to their master before they attack.</summary>
[Shows(ActiveAbilityType.KillCommand)]
public sealed class KillCommandVisuals() : AddressingVisuals(Move.Bless)
{
    protected override string SoundName => "command";
    protected override IEnumerator Show()
    {
        yield return TurnHere(GetRemainingEffectReceivesFor(EffectType.KillCommand_ExtraDmg));
        yield return Bless();
    }
}
