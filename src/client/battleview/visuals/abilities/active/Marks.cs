#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What takes hold of enemies, and what marks them for later

public sealed class ExemplarOfHateVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "skull";
    protected override IEnumerator Show() => Curse();
}

public sealed class FightingRetreatVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "shield";
    protected override IEnumerator Show() => Curse();
}

public sealed class MindControlVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "chain";
    protected override IEnumerator Show() => Curse();
}

public sealed class OverwhelmingWrathVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "horn";
    protected override IEnumerator Show() => Curse();
}

public sealed class RevealVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "eye";
    protected override IEnumerator Show() => Curse();
}

/// <summary>The way that the charge will take.</summary>
public sealed class HereWeComeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "fist";
    protected override IEnumerator Show() => Aim();
}

public sealed class GunnersKillOnSightVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "eye";
    protected override IEnumerator Show() => Aim();
}

public sealed class HeavyRailRifleVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "dart";
    protected override IEnumerator Show() => Aim();
}

public sealed class BrunhalRocketLauncherVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Aim();
}

public sealed class MacroPlasmaIncineratorVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "flame";
    protected override IEnumerator Show() => Aim();
}

public sealed class NeedsMorePokkaVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shell";
    protected override IEnumerator Show() => Aim();
}

public sealed class PrecisionShot_AimVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "eye";
    protected override IEnumerator Show() => Aim();
}

public sealed class SeekerMissileFrequencyLockVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "rocket";
    protected override IEnumerator Show() => Aim();
}

/// <summary>Gone, and fear stays behind.</summary>
public sealed class FearOfTheUnseenVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "skull";

    protected override IEnumerator Show()
    {
        yield return Curse();
        yield return Teleport();
    }
}
