#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins

public sealed class ForwardSpotterVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "banner";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class GetEmGrubbsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "bug";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class ZibbTankVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "gear";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class IncursionVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "spear";
    protected override IEnumerator Show() => Summon();
}

/// <summary>They tear themselves off, and push away who stood there.</summary>
public sealed class ItItchesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "bug";
    protected override IEnumerator Show() => Summon(Arrival.Growing);
}

public sealed class MasterOfTheTutelariesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "shield";
    protected override IEnumerator Show() => Summon();
}

public sealed class MightFromBelowVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "spike";
    protected override IEnumerator Show() => Summon();
}

public sealed class ResurrectionOrbVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "sun";
    protected override IEnumerator Show() => Summon();
}

public sealed class ScarabHiveVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "bug";
    protected override IEnumerator Show() => Summon(Arrival.FromFar);
}

public sealed class SendInTheNextWaveVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "banner";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}
