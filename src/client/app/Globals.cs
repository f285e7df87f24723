using Engine;

namespace KalnClient;

/// <summary>The root of the application's services.</summary>
public sealed partial class Globals : Behaviour
{
    private static Globals? instance;

    public BaseCamera? baseCamera;
    public KalnUniverse? currentKalnUniverse;

    /// <summary>None before the application has started.</summary>
    public static Globals? Get() => instance == null ? null : instance;

    /// <summary>From then on nothing needs to be tidied up.</summary>
    public static bool ApplicationQuit { get; private set; }

    protected override void OnCreated() => (instance, ApplicationQuit) = (this, false);
    protected override void OnQuit() => ApplicationQuit = true;
}
