using Engine;

namespace KalnClient;

public static partial class KalnLocalization
{
    /// <summary>Fills a label, so that popups can be handed texts with parameters.</summary>
    public delegate void LocalizeCallback(Localize label);
}
