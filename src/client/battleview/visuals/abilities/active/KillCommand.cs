using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>They look at their master once more.</summary>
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
