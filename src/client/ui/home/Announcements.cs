using Engine;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Whatever the game wants to tell without having been asked goes through here.</summary>
    public Announcements Announcements => field ??= new(this);
}

/// <summary>
/// Missed lessons, offers, events and reminders. Nobody has asked for them, so they wait until the first page is open, nothing else is there or about to come, and no finger
/// is on its way. Then one comes, and the others wait for another time, unless it was something that the player has to hear first.
/// </summary>
public sealed class Announcements(MenuSystems menus)
{
    /// <summary>Whatever follows on the page's opening is there by then.</summary>
    private const float SecondsOfQuiet = 0.6f;

    private bool _isWaiting, _isStartOfSession, _isFirstLoad, _hasTaught;
    private double _quietSince;
    private System.Numerics.Vector2 _pointer;

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    private bool IsQuiet => !Loader.IsLoading() && !RunningBattle.IsActive && !menus.IsPopupOpen && !menus.TutorialStarter.IsAnyTutorialActive() && Devices.Fingers.Count == 0;

    /// <summary>There may be something to tell.</summary>
    /// <param name="isStartOfSession">Offers that are not new are told as well.</param>
    /// <param name="isFirstLoad">The game has just started.</param>
    public void Expect(bool isStartOfSession = false, bool isFirstLoad = false)
    {
        (_isWaiting, _isStartOfSession, _isFirstLoad) = (true, _isStartOfSession || isStartOfSession, _isFirstLoad || isFirstLoad);
        _quietSince = Clock.RealNow;
    }

    /// <summary>Once a frame while the first page is seen.</summary>
    public void Update(IBackButtonControlled firstPage)
    {
        if (!_isWaiting) return;
        // A mouse that moves is about to tap something.
        if (!IsQuiet || Devices.Pointer != _pointer || menus.BackButtonManager?.IsTopMostElement(firstPage) == false) _quietSince = Clock.RealNow;
        _pointer = Devices.Pointer;
        if (Clock.RealNow - _quietSince < SecondsOfQuiet) return;
        _quietSince = Clock.RealNow;
        // Whoever comes in by another way than home's own has not been told of it yet.
        if (Commands.ShowPowerLevelUpSequenceScreenIfNecessary()) return;
        if (!_hasTaught && menus.TutorialStarter.TryTriggerMissedTutorial())
        {
            _hasTaught = true;
            return;
        }
        var (isStartOfSession, isFirstLoad) = (_isStartOfSession, _isFirstLoad);
        _isWaiting = _isStartOfSession = _isFirstLoad = _hasTaught = false;
        var isAnythingShown = Commands.ShowOfferInterstitialPopupIfNecessary(isStartOfSession) || Commands.ShowLiveEventInterstitialPopupIfNecessary()
            || Commands.ShowTimedRemindersIfNecessary() || Commands.TryShowCrossPromotionPopup();
        if (!isAnythingShown) Commands.TryShowRateUsPopup(isFirstLoad);
    }
}
