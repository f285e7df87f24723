using Engine;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>Shows everything that the game announces by itself.</summary>
    public Announcements Announcements => field ??= new(this);
}

/// <summary>
/// Shows missed tutorials, offers, events and reminders, which the player has not asked for. They wait until the home screen is open, nothing else is shown and no finger touches the screen. Then one of them appears and the others wait for the next time, except after a new power level or a tutorial.
/// </summary>
public sealed class Announcements(MenuSystems menus)
{
    /// <summary>How long everything has to be quiet. Popups that follow the opening of the page have appeared by then.</summary>
    private const float SecondsOfQuiet = 0.6f;

    private bool _isWaiting, _isStartOfSession, _isFirstLoad, _hasTaught;
    private double _quietSince;
    private System.Numerics.Vector2 _pointer;

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    private bool IsQuiet => !Loader.IsLoading() && !RunningBattle.IsActive && !menus.IsPopupOpen && !menus.TutorialStarter.IsAnyTutorialActive() && Devices.Fingers.Count == 0;

    /// <summary>Checks for announcements at the next quiet moment.</summary>
    /// <param name="isStartOfSession">Whether offers are announced that are not new.</param>
    /// <param name="isFirstLoad">Whether the game has just been started.</param>
    public void Expect(bool isStartOfSession = false, bool isFirstLoad = false)
    {
        (_isWaiting, _isStartOfSession, _isFirstLoad) = (true, _isStartOfSession || isStartOfSession, _isFirstLoad || isFirstLoad);
        _quietSince = Clock.RealNow;
    }

    /// <summary>Has to be called once a frame while the home screen is visible.</summary>
    public void Update(IBackButtonControlled firstPage)
    {
        if (!_isWaiting) return;
        // A moving mouse is probably about to tap something.
        if (!IsQuiet || Devices.Pointer != _pointer || menus.BackButtonManager?.IsTopMostElement(firstPage) == false) _quietSince = Clock.RealNow;
        _pointer = Devices.Pointer;
        if (Clock.RealNow - _quietSince < SecondsOfQuiet) return;
        _quietSince = Clock.RealNow;
        // A new power level comes first. It was not shown yet if the player has not come by the home button.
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
