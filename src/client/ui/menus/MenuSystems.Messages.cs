using Engine;

namespace KalnClient;

// Answers that come when nobody waits for them any more
public sealed partial class MenuSystems
{
    private const float SecondsBetweenLooks = 0.25f;

    /// <summary>Nobody fights, learns or opens anything, and no question is open whose place the message would take.</summary>
    private bool IsReadyForMessage
    {
        get
        {
            if (Loader.IsLoading() || RunningBattle.IsActive || Globals.Get()?.tutorialManager?.IsTutorialInSight() == true) return false;
            if (_popups.Exists(static it => it is MessagePopup or GenericMessagePopup or ALoadingPopup && it != null && !it.IsHidden())) return false;
            IBackButtonControlled? seen = PopupOnTop is { } popup ? popup : _page != null && !_page.IsHidden() ? _page : null;
            return seen == null || BackButtonManager.IsTopMostElement(seen);
        }
    }

    /// <summary>For what a late answer has to say: at once where the player can read it, and else as soon as that is so.</summary>
    public void TellWhenReady(Action tell)
    {
        if (IsReadyForMessage) tell();
        else Tween.Pause(SecondsBetweenLooks).OnDone(() => TellWhenReady(tell));
    }
}
