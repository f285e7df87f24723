using Engine;

namespace KalnClient;

// Messages about late answers
public sealed partial class MenuSystems
{
    private const float SecondsBetweenLooks = 0.25f;

    /// <summary>Whether a message can be shown: there is no battle or tutorial, nothing is loading, and no other message is open, which this one would replace.</summary>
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

    /// <summary>Shows a message at once if the player can read it now, otherwise as soon as that is possible.</summary>
    public void TellWhenReady(Action tell)
    {
        if (IsReadyForMessage) tell();
        else Tween.Pause(SecondsBetweenLooks).OnDone(() => TellWhenReady(tell));
    }
}
