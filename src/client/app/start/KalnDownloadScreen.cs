/*
 * Guides the player through a download as a sequence of parts in one popup, of which Show first
 * hides all. Show asks for confirmation or goes straight to ConfirmPressed, which starts the
 * caller's download; the caller then reports through UpdateProgress and ends with ShowFinish, or
 * with FinishPressed after a failure. From then on OnFrame counts the seconds until it calls
 * FinishPressed itself, unless a restart is required or the player has shown that he is reading.
 * Closing is left to the finish callback, and OnStartedHiding cleans up.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnDownloadScreen> download => field ??= Create<KalnDownloadScreen>(it => it.Init(Player.userFunnelProgression, Globals.Get()?.globalValues?.assetBundleDownloadFtueTracking));
}

/// <summary>
/// Asks before a large download, shows its progress, and offers tips to read. Then it continues by itself unless the player is still reading, or asks for a restart. The caller provides the data and handles the player's answers.
/// </summary>
public sealed class KalnDownloadScreen : AStartupPopup, IPoolableScrollRectContentPool, IPoolableRectDataSource
{
    private const float TipsUpdateDelay = 4, TipsUpdateDelayAfterMove = 8, TipHeight = 190;
    /// <summary>
    /// The button shows a countdown after 5 seconds, and the screen continues after 5 + 5 = 10.
    /// </summary>
    private const int SecondsBeforeStartingCountdown = 5, SecondsBeforeAutoContinue = 5;
    private const string Continue = "UI/DownloadScreen_Button_Continue";

    private IUserFunnelProgression _userFunnelProgression = null!;
    private AssetBundleDownloadFtueTrackingDto? _ftueTracking;
    /// <summary>
    /// Each is cleared before it is called, so it runs at most once for each Show.
    /// </summary>
    private Action? _onFinishCallback, _onConfirmDownloadCallback;
    private List<string> _tips = [];
    private bool _forceRestart, _downloadFinished, _autoMoveTipItems, _isAutoContinueBlocked;
    /// <summary>
    /// The first counts down the seconds to the next tip; the second counts up the seconds since
    /// ShowFinish.
    /// </summary>
    private float _nextTipItemMove, _finishedFor;

    private TextLabel _confirmDownloadSize = null!, _percentage = null!, _size = null!, _continueText = null!;
    private RectProgressBar _progressBar = null!;
    private SceneObject _tipsContainer = null!, _continueContainer = null!, _restartContainer = null!, _downloadContainer = null!, _confirmContainer = null!;
    private InfiniteScrollRect _scrollRect = null!;
    private InfiniteScrollRectSnap _scrollRectSnap = null!;

    protected override string Title => "UI/DownloadScreen_Title";

    public void Init(IUserFunnelProgression userFunnelProgression, AssetBundleDownloadFtueTrackingDto? ftueTracking) => (_userFunnelProgression, _ftueTracking) = (userFunnelProgression, ftueTracking);

    /// <param name="totalDownloadSize">The size in bytes. If it is 0, there is nothing to wait for.</param>
    /// <param name="startImmediately">Whether the download starts without a question, because the connection costs nothing.</param>
    /// <param name="confirmDownloadCallback">Called when the player has confirmed the download.</param>
    public void Show(ulong totalDownloadSize, List<string> tips, bool startImmediately, bool forceRestartWhenDone, Action confirmDownloadCallback, Action onFinishCallback)
    {
        (_onConfirmDownloadCallback, _onFinishCallback, _tips, _forceRestart) = (confirmDownloadCallback, onFinishCallback, tips, forceRestartWhenDone);
        (ShouldCloseOnBackButtonTap, _downloadFinished, _autoMoveTipItems) = (false, false, false);
        // The same screen can be shown again, so parts may still be visible from the last time.
        foreach (var part in (ReadOnlySpan<SceneObject>)[_tipsContainer, _continueContainer, _restartContainer, _downloadContainer, _confirmContainer]) part.SetActive(false);
        _progressBar.Init(100);
        // Many systems stop downloads when the screen switches off.
        Display.KeepAwake = true;
        AnimateShow();
        if (totalDownloadSize == 0)
        {
            // The confirm callback isn't called here; the player only has to continue or restart.
            ShowFinish();
            return;
        }
        // Nothing has been loaded yet, so this sets the numbers and the bar to 0 before the first
        // report.
        UpdateProgress(totalDownloadSize, totalDownloadSize);
        _confirmContainer.SetActive(true);
        _confirmDownloadSize.Say(KalnLocalization.Ui.DownloadScreen_Confirm_Description, FileSize(totalDownloadSize, "{0:0.#}"));
        if (startImmediately) ConfirmPressed();
    }

    public void ConfirmPressed()
    {
        // The callback is cleared, because a second tap would start a second download.
        var confirm = _onConfirmDownloadCallback;
        _onConfirmDownloadCallback = null;
        if (confirm == null) return;
        _confirmContainer.SetActive(false);
        _downloadContainer.SetActive(true);
        _tipsContainer.SetActive(_tips.Count > 0);
        // The tips were inactive until now, so the layout is brought up to date before the scroll
        // area is filled.
        Canvas.LayoutAll();
        if (_tips.Count > 0) _scrollRect.Show(0);
        SetTipsAutoRotation(true);
        AddFunnelStep(_ftueTracking?.downloadStarted);
        // This comes last, because a download can finish within the call. ShowFinish would then
        // hide the download part, and the lines above would show it again.
        confirm();
    }

    public void UpdateProgress(ulong remaining, ulong total)
    {
        // Rounds down: with 50 of 125 MiB remaining it gives 60, and 100 appears only when nothing
        // remains. The remaining size must not exceed the total, because the subtraction is
        // unsigned.
        var percent = total == 0 ? 0 : (total - remaining) * 100 / total;
        _percentage.Text = Numbers.Percent((long)percent);
        _size.Text = $"{FileSize(total - remaining, "{0:0.0}")} / {FileSize(total, "{0:0.#}")}";
        _progressBar.AnimateToValue(percent);
    }

    public void ShowFinish()
    {
        (_downloadFinished, _isAutoContinueBlocked, _finishedFor) = (true, false, 0);
        Display.KeepAwake = false;
        _downloadContainer.SetActive(false);
        _continueContainer.SetActive(!_forceRestart);
        _restartContainer.SetActive(_forceRestart);
        // An earlier countdown may have left its text on the button.
        _continueText.Say(Continue);
        _progressBar.ImmediatelySetValue(100);
        AddFunnelStep(_ftueTracking?.downloadFinished);
    }

    public void SetTipsAutoRotation(bool shouldRotate) => (_autoMoveTipItems, _nextTipItemMove) = (shouldRotate, TipsUpdateDelay);

    /// <summary>Called when the player is reading, so that the screen doesn't continue by itself.</summary>
    public void BlockAutoContinue()
    {
        // Stays set until the next ShowFinish. The plain text returns because the countdown stops
        // where it is.
        _isAutoContinueBlocked = true;
        _continueText.Say(Continue);
    }

    /// <summary>
    /// Reached from the button, from the end of the countdown and from a failed download. Without a
    /// callback it does nothing, so a tap after the countdown has no second effect.
    /// </summary>
    public void FinishPressed()
    {
        var finish = _onFinishCallback;
        _onFinishCallback = null;
        finish?.Invoke();
    }

    public void RestartPressed() => QuitUtil.QuitApplication();
    public void LeftArrowPressed() => Move(_scrollRectSnap.PreviousScreen);
    public void RightArrowPressed() => Move(_scrollRectSnap.NextScreen);

    SceneObject IPoolableScrollRectContentPool.GetObject(int index)
    {
        // The label starts empty whatever the index; ProvideData fills in the tip.
        var tip = Text("", "body.center", this);
        tip.Wrap = true;
        return tip.SceneObject;
    }

    void IPoolableScrollRectContentPool.ReturnObject(SceneObject it) => Destroy(it);

    /// <summary>The tips repeat without end in both directions.</summary>
    void IPoolableRectDataSource.ProvideData(SceneObject it, int index) => it.Get<TextLabel>()!.Say($"Tips/{_tips.WrappedElementAt(index)}");

    protected override void Build()
    {
        var confirm = Stack(Body, 24);
        _confirmDownloadSize = Text("", "body.center", confirm);
        Act("UI/DownloadScreen_Button_Download", "button.primary", confirm, ConfirmPressed).Main();

        var download = Stack(Body, 10);
        var numbers = Row(download);
        _percentage = Text("", "number", numbers).Grow();
        _size = Text("", "body", numbers).In("muted+30");
        _progressBar = Progress(download, "bar.fill.gold", 40);

        var tips = Row(Body, 12, "line");
        (tips.ChildAlignment, tips.Padding) = (Align.MiddleCenter, new(12, 12, 12, 12));
        Act("", "button.icon", tips, LeftArrowPressed, "left");
        var place = Shape.New<RectTransform>("Tips", "", tips).Size(0, TipHeight).Grow();
        Act("", "button.icon", tips, RightArrowPressed, "right");
        _scrollRect = InfiniteScrollRect.Create(place, this, this);
        _scrollRectSnap = _scrollRect.SceneObject.Add<InfiniteScrollRectSnap>();
        // Dragging counts as reading, just like the arrows, so it delays the next tip and can stop
        // the countdown.
        _scrollRectSnap.OnEndDragging = () => Rest(TipsUpdateDelayAfterMove);

        var goOn = Act(Continue, "button.primary", Body, FinishPressed).Main();
        // Kept so that the countdown can replace the button's text.
        _continueText = goOn.GetInChildren<TextLabel>(inactive: true)[0];
        var restart = Stack(Body, 24);
        Text("UI/DownloadScreen_Restart", "body.center", restart);
        Act("UI/QuitGamePopup_QuitButton", "button.primary", restart, RestartPressed).Main();
        (_confirmContainer, _downloadContainer, _tipsContainer, _continueContainer, _restartContainer) =
            (confirm.SceneObject, download.SceneObject, tips.SceneObject, goOn.SceneObject, restart.SceneObject);
    }

    protected override void OnFrame()
    {
        // The subtraction is the last condition, so the time stands still while the player drags
        // or if there is only one tip.
        if (_autoMoveTipItems && _tips.Count > 1 && !_scrollRectSnap.IsDragged && (_nextTipItemMove -= Clock.RealDelta) <= 0)
        {
            _nextTipItemMove = TipsUpdateDelay;
            // Called directly, not through Move, because Move would treat this as the player's
            // action and stop the countdown.
            _scrollRectSnap.NextScreen();
        }
        // A touch shows that the player is still here.
        if (_downloadFinished && !_isAutoContinueBlocked && Devices.Fingers.Count > 0 && Devices.Fingers[0].Phase == TouchPhase.Began) BlockAutoContinue();
        if (!_downloadFinished || _forceRestart || _isAutoContinueBlocked || _onFinishCallback == null) return;
        var before = (int)_finishedFor;
        _finishedFor += Clock.RealDelta;
        // Goes on only when a new whole second begins, so the text isn't set in each frame. At 5
        // seconds the button shows 5, at 9 it shows 1, and at 10 the screen continues. A long
        // frame that jumps past 10 gives a negative number and also continues.
        if ((int)_finishedFor == before || _finishedFor < SecondsBeforeStartingCountdown) return;
        var left = SecondsBeforeStartingCountdown + SecondsBeforeAutoContinue - (int)_finishedFor;
        if (left > 0) _continueText.Say(KalnLocalization.Ui.DownloadScreen_Button_Continue_Timer, left);
        else FinishPressed();
    }

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        // A failed download doesn't reach its end, so this is also reset here.
        Display.KeepAwake = false;
        AddFunnelStep(_ftueTracking?.downloadScreenClosed);
        // The next confirmed download fills the tips again, starting from index 0.
        _scrollRect.Clear();
    }

    private void Move(Action move)
    {
        Rest(TipsUpdateDelayAfterMove);
        move();
    }

    /// <summary>
    /// Delays the next automatic tip. Once the download has finished, it also keeps the screen open
    /// until the player continues; before that there is no countdown to stop.
    /// </summary>
    private void Rest(float seconds)
    {
        _nextTipItemMove = seconds;
        if (_downloadFinished) BlockAutoContinue();
    }

    /// <summary>
    /// The step is null if there is no tracking data, and it is passed on like that.
    /// </summary>
    private void AddFunnelStep(string? step) => _userFunnelProgression.AddFunnelStep(step, CampaignType.Standard);
    private static string FileSize(ulong bytes, string format) => MemorySizeFormatter.GetReadableSize(bytes, format, Numbers.Format);
}
