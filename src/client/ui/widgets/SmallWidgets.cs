using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>A row of stars, of which a rank lights the first ones.</summary>
public sealed class RankView : Behaviour
{
    public Transform? rankStarsGroup;
    private int _oldRank;

    /// <summary>Rank 0 has the first star.</summary>
    public void SetRank(int rank) => Show(rank, isGained: false);

    /// <summary>Those that are new arrive.</summary>
    public void RankUp(int rank) => Show(rank, isGained: true);

    private void Show(int rank, bool isGained)
    {
        foreach (var (i, star) in (rankStarsGroup ?? Transform).Index())
        {
            star.SceneObject.SetActive(i <= rank);
            if (isGained && i <= rank && i > _oldRank) star.Pop((i - _oldRank - 1) * 0.15f, 2);
        }
        _oldRank = rank;
    }
}

/// <param name="socialUser">None for somebody who is not signed in.</param>
public sealed record BasicPlayerProfile(SocialUser? socialUser);

/// <summary>Shows by what name somebody is signed in, also when that changes.</summary>
public sealed class ProfileCard : Behaviour
{
    public TextLabel? displayName;
    private BasicPlayerProfile? _basicPlayerProfile;

    public void SetUserProfile(BasicPlayerProfile basicPlayerProfile) => _basicPlayerProfile = basicPlayerProfile;

    protected override void OnFrame()
    {
        if (displayName != null && _basicPlayerProfile?.socialUser is { } user) displayName.Text = PlayerText.Of(user.displayName);
    }
}

/// <summary>Something urgent, which goes by itself.</summary>
public sealed class GameHudSpamAlert : Behaviour
{
    /// <summary>Seconds.</summary>
    public float showTime = 2;
    private float _timer = 999;

    /// <summary>Once more begins anew.</summary>
    public void Show()
    {
        _timer = 0;
        SceneObject.SetActive(true);
        this.Pop();
    }

    public void Hide() => SceneObject.SetActive(false);

    protected override void OnFrame()
    {
        if ((_timer += Clock.Delta) >= showTime) Hide();
    }
}

/// <summary>Follows what somebody counts, with its per cents. It rises twice as fast as it falls.</summary>
public sealed class ProgressBar : Behaviour
{
    private const float Rise = 2, JumpSeconds = 0.6f;

    /// <summary>Without a maximum the bar is full, and says nothing.</summary>
    public long progress, maxProgress;
    public Image progressBar = null!;

    /// <summary>Filled likewise.</summary>
    public Image? progressBarMirror;
    public SceneObject? fullHighlight;
    public TextLabel? text;
    public UIPunchAnimation? animation;
    public CanvasGroup? canvasGroup;

    /// <summary>The text jumps with each step but the last.</summary>
    public bool bounceOnChange;

    /// <summary>Of the whole bar, in a second.</summary>
    public float speed = 1;
    private long _previousProgress;
    private float _fraction, _currentFraction = -1;

    public float GetFraction() => _fraction;

    /// <summary>From there it goes on to what is counted.</summary>
    public void SetFraction(float fraction) => _fraction = fraction;

    public void SetHighlight(bool isOn)
    {
        if (fullHighlight != null) fullHighlight.SetActive(isOn);
    }

    public void SetGroupAlpha(float alpha)
    {
        if (canvasGroup != null) canvasGroup.Alpha = alpha;
    }

    public void Bounce()
    {
        if (animation != null) animation.Trigger();
    }

    public void UpdateProgress()
    {
        var isCounted = maxProgress >= 1;
        if (text != null) text.Enabled = isCounted;
        if (isCounted && progress != _previousProgress)
        {
            Write(progress);
            if (bounceOnChange && progress != maxProgress && text != null) TweenTools.PunchScale(text.Transform, JumpSeconds);
        }
        var (target, seconds) = (isCounted ? (float)(progress / (double)maxProgress) : 1, Clock.Delta);
        if (seconds == 0) _fraction = target;
        else if (target > _fraction) _fraction = MathF.Min(target, _fraction + seconds * speed * Rise);
        else _fraction = MathF.Max(target, _fraction - seconds * speed);
        if (_fraction == _currentFraction) return;
        _currentFraction = _fraction;
        progressBar.FillAmount = _fraction;
        if (progressBarMirror != null) progressBarMirror.FillAmount = _fraction;
    }

    protected override void OnStarted() => Write(maxProgress);
    protected override void OnFrame() => UpdateProgress();

    private void Write(long value)
    {
        _previousProgress = value;
        if (text != null) text.Text = Numbers.Percent(value);
    }
}

/// <summary>A line of a chat: who says what, and when.</summary>
public sealed class ChatElement : Behaviour
{
    private const float SentAlpha = 1, OffAlpha = 0.6f, TimeRefreshSeconds = 5;

    public TextLabel? headerText, messageText, timestampText;

    /// <summary>For somebody special.</summary>
    public SceneObject? goldIcon;
    public long elementId;

    /// <summary>What the line was made from.</summary>
    public SceneObject? template;
    private DateTime? _timestamp;
    private double _lastTimestampRefresh;
    private Action? _onAvatarClicked;

    /// <param name="timestamp">None hides the age.</param>
    /// <param name="header">Empty where the line goes on with the one before it.</param>
    public void Set(long elementId, DateTime? timestamp, SceneObject? template, string header, string message, bool showGoldIcon, bool enabled, Action? onAvatarClicked)
    {
        (this.elementId, this.template, _timestamp, _onAvatarClicked) = (elementId, template, timestamp, onAvatarClicked);
        if (headerText != null)
        {
            headerText.SceneObject.SetActive(header != "");
            headerText.Text = PlayerText.Of(header);
        }
        if (messageText != null) messageText.Text = PlayerText.Of(message);
        if (goldIcon != null) goldIcon.SetActive(showGoldIcon);
        SetEnabled(enabled);
        UpdateTimestamp();
    }

    public void SetEnabled(bool enabled)
    {
        foreach (var text in (ReadOnlySpan<TextLabel?>)[headerText, messageText])
            if (text != null) text.Color = text.Color.WithAlpha(enabled ? SentAlpha : OffAlpha);
    }

    public void UpdateTimestamp()
    {
        _lastTimestampRefresh = Clock.RealNow;
        if (timestampText == null) return;
        timestampText.SceneObject.SetActive(_timestamp != null);
        if (_timestamp is { } then)
            timestampText.Say(() => KalnLocalization.Guilds.Chat.ChatMsgTimeDiff(KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeManager.ServerTimeUtc() - then)));
    }

    public void OnAvatarClicked() => _onAvatarClicked?.Invoke();

    protected override void OnFrame()
    {
        if (Clock.RealNow - _lastTimestampRefresh > TimeRefreshSeconds) UpdateTimestamp();
    }
}

/// <summary>One step of a bounty. Whoever fills it in shows the group that says how far the player is.</summary>
public sealed class BountyTierElement : Behaviour
{
    public List<TextLabel> titles = [];
    public SceneObject? notReachedGroup, activeGroup, completedGroup, contentGroup, unitContainer;
    public TextLabel? howToUnlock;

    /// <summary>For developers, who reach the step at once.</summary>
    public Action onCheatButtonPressed = () => { };
    public Func<bool> isCheatModeEnabled = () => Globals.Get()?.settings?.IsCheatModeEnabled() == true;

    public void OnCheatButtonPressed()
    {
        if (isCheatModeEnabled()) onCheatButtonPressed();
    }
}

/// <summary>Goes along a track to its next step. What that one brings travels along, and what the next large step brings waits there.</summary>
public sealed class CrusadeNextReward : Behaviour
{
    /// <summary>Has a child for each step.</summary>
    public Transform progressBarSegmentsRoot = null!;

    /// <summary>What travels stays within it.</summary>
    public RectTransform boundaries = null!;
    public Transform movingArrow = null!;
    public Image movingContent = null!, nextSetReward = null!;
    private int _completed, _nextSet;
    private bool _needsLayout;

    /// <param name="completed">The last step that the player has done, counted from 0.</param>
    /// <param name="nextSet">The next large one.</param>
    public void Refresh(int completed, int nextSet, int total, Reward setReward, Reward tierReward)
    {
        (_completed, _nextSet, _needsLayout) = (completed, nextSet, true);
        (nextSetReward.Sprite, movingContent.Sprite) = (RewardKinds.Of(setReward).Look(setReward, null).Picture, RewardKinds.Of(tierReward).Look(tierReward, null).Picture);
        SceneObject.SetActive(completed + 1 < total);
        Place();
    }

    /// <summary>The track may have found its place only now.</summary>
    protected override void OnLateFrame()
    {
        if (!_needsLayout) return;
        _needsLayout = false;
        Place();
    }

    private void Place()
    {
        if (!SceneObject.ActiveSelf) return;
        var next = progressBarSegmentsRoot.ElementAt(_completed + 1).Position.X;
        MoveTo(movingArrow, next);
        MoveTo(movingContent.Transform, next);
        MoveTo(nextSetReward.Transform, progressBarSegmentsRoot.ElementAt(_nextSet).Position.X);
        var ((left, right), (first, last)) = (Sides(movingContent.RectTransform), Sides(boundaries));
        if (left < first) MoveTo(movingContent.Transform, next + first - left);
        else if (right > last) MoveTo(movingContent.Transform, next + last - right);
    }

    private static void MoveTo(Transform it, float x) => it.Position = it.Position with { X = x };

    private static (float Left, float Right) Sides(RectTransform it)
    {
        var corners = new Vector3[4];
        it.WorldCorners(corners);
        return (corners[0].X, corners[2].X);
    }
}

/// <summary>The chest of a campaign, and what is seen around it when it can be opened.</summary>
public class CampaignChestBase : Behaviour
{
    public SceneObject? activeEffect, chestContainer;
}

/// <summary>Holds the model of a chest, one at a time.</summary>
public sealed class LootChestView : Behaviour
{
    public Transform? chestContainer;
    public TextLabel? tierText, qualityText;

    /// <summary>Are shown only by whoever knows what lies in the chest.</summary>
    public SceneObject? rarities, legendaryChanceGroup;
    private SceneObject? _template, _chest;

    /// <param name="forceInstantiate">Also takes a new copy of the same chest.</param>
    public void UpdateChestPrefab(SceneObject template, bool forceInstantiate = false)
    {
        if (!forceInstantiate && _chest != null && _template == template) return;
        ClearChest();
        (_template, _chest) = (template, EngineObject.Clone(template, chestContainer));
        _chest.SetActive(true);
    }

    public void ClearChest()
    {
        foreach (var part in chestContainer?.ToArray() ?? []) Destroy(part.SceneObject);
        _chest = null;
        SetActive(false, tierText?.SceneObject, qualityText?.SceneObject);
    }

    /// <summary>It has arrived already.</summary>
    public void SetChestIdleAnimation()
    {
        if (_chest != null) _chest.Get<Animator>()?.Set("Appear", false);
    }

    public void Hide() => SetActive(false, chestContainer?.SceneObject);

    protected override void OnStarted() => SetActive(false, rarities, legendaryChanceGroup);

    protected override void OnEnabled()
    {
        SetActive(true, chestContainer?.SceneObject);
        SetChestIdleAnimation();
    }

    private static void SetActive(bool isActive, params ReadOnlySpan<SceneObject?> parts)
    {
        foreach (var part in parts)
            if (part != null) part.SetActive(isActive);
    }
}
