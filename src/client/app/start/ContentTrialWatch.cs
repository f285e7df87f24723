using Engine;

namespace KalnClient;

/// <summary>Confirms newer content when the player has come into the game and no error has happened since.</summary>
internal sealed class ContentTrialWatch : Behaviour
{
    private const float Seconds = 2;

    private ContentServices _content = null!;
    private MenuSystems _menus = null!;
    private double _since, _quietSince;
    private bool _hasFault;

    public static void Create(ContentServices content, MenuSystems menus)
    {
        var it = new SceneObject("ContentTrial") { KeepAcrossScenes = true }.Add<ContentTrialWatch>();
        (it._content, it._menus, it._since) = (content, menus, Clock.RealNow);
        World.Current.Logged += it.Listen;
    }

    protected override void OnFrame()
    {
        if (!_content.Trials.IsOnTrial)
        {
            (_since, _quietSince, _hasFault) = (Clock.RealNow, Clock.RealNow, false);
            return;
        }
        if (Loader.IsLoading() || !_menus.home.IsInstantiated() || _menus.home.Get()!.IsHidden()) _quietSince = Clock.RealNow;
        else if (Clock.RealNow > _quietSince + Seconds) _content.MarkAsGood();
    }

    protected override void OnQuit()
    {
        // A page that stays black is soon closed, so the waiting time counts.
        if (!_hasFault) _content.Trials.Leave(Clock.RealNow - _since);
    }

    protected override void OnDestroyed() => World.Current.Logged -= Listen;

    private void Listen(LogKind kind, string text, string stack)
    {
        if (kind == LogKind.Exception) (_quietSince, _hasFault) = (Clock.RealNow, true);
    }
}
