/*
 * Plays a summon block by block. ShowNextBlock drops a block, a tap leads to OpenCurrentBlock, and
 * GoOn waits a moment before it goes to the next block or to Finish. Two lists are read with the
 * same index: the drawn rewards decide what a block shows, the converted ones whether a hero is
 * new. Clear empties the stage between blocks, and CurrentStep lets callbacks that arrive late
 * find out that they no longer apply. Finish reports the end once, while hiding the screen drops
 * the callback without calling it.
 */
using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The names are built into sound events by SoundPlayer.OnSummonBlockOpen, so renaming one changes
/// the event.
/// </summary>
public enum SummonBlockType { Unit = 0, Resource = 1, Item = 2 }

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortal3dScreen> summoningPortal3d => field ??= Create<SummoningPortal3dScreen>();
}

/// <summary>Shows the rewards of a summon. Each comes in a block that a tap breaks open: heroes stand on a stage, other rewards lie in front of it. New heroes are introduced in between.</summary>
public sealed class SummoningPortal3dScreen : AnimatedScreen, IBackButtonControlled
{
    /// <summary>A reward of the summon.</summary>
    public sealed record SummoningPortalReward(Reward Reward, Rarity RarityToShow, SummonBlockType BlockType);

    /// <summary>
    /// A block falls, waits on the ground for a tap, and is then open until GoOn moves on. Finished
    /// is also the state before the first summon and after hiding.
    /// </summary>
    private enum Step { Descending, WaitForOpening, Opening, Finished }

    private const int Order = 850;
    /// <summary>
    /// A block starts its fall at Height and reaches the ground after DropSeconds.
    /// </summary>
    private const float CardWidth = 440, CardHeight = 560, DropSeconds = 0.45f, Height = 9, BlockSize = 1.7f;

    /// <summary>The least duration of each reward, after a tap and without one.</summary>
    private const float LockedSeconds = 0.25f, TimelinePauseTime = 1;

    /// <summary>
    /// A spark starts every 0.1 seconds and flies for 0.7, so about seven are in the air at once in
    /// a long summon.
    /// </summary>
    private const float SparkSize = 150, SparkSeconds = 0.7f, BetweenSparks = 0.1f;

    private static readonly Color _ambient = new(0.46f, 0.50f, 0.82f);

    /// <summary>
    /// Built when a rarity first comes up and kept for later blocks. ShowHall leaves only one of
    /// them active.
    /// </summary>
    private readonly Dictionary<Rarity, SceneObject> _halls = [];
    private PageStage _stage = null!;
    private RectTransform _scene = null!, _prize = null!;
    private RevealedRewards _below = null!;
    private Image _event = null!, _flash = null!, _ribbon = null!, _low = null!;
    private CameraVignette _vignette = null!;
    private TextLabel _name = null!, _title = null!, _hint = null!;
    private Button _skipAll = null!;
    /// <summary>
    /// Null while no block stands on the stage, which is the case after Clear and once the block
    /// has been opened.
    /// </summary>
    private SceneObject? _block;
    /// <summary>
    /// Kept apart because Clear stops _wait before each block, while the sparks have to fly on
    /// during the first fall.
    /// </summary>
    private Routine? _wait, _sparks;
    private Tween? _drop;

    /// <summary>
    /// Both lists need the same length and order, since one index is used for both.
    /// </summary>
    private List<SummoningPortalReward> _rewardsBeforeHeroUnlockConversion = [], _rewardsAfterHeroUnlockConversion = [];
    private List<LootReward> _shown = [];
    private Action? _onFinished;
    /// <summary>
    /// The setter logs each change of step. The initial value is written directly to the backing
    /// field and is not logged.
    /// </summary>
    private Step CurrentStep
    {
        get;
        set
        {
            field = value;
            KalnViewLogger.AddBreadcrumb(KalnCore.LogTopic.SummoningPortal, "Setting state to {0}", value);
        }
    } = Step.Finished;
    /// <summary>
    /// The block on the stage while it falls and waits. OpenCurrentBlock moves it on, so while a
    /// reward is shown it already points to the next one.
    /// </summary>
    private int _currentBlockIndex;
    /// <summary>
    /// Set by a tap during the reveal and read by GoOn while it waits. ShowNextBlock resets it, so
    /// that a tap only shortens one reward.
    /// </summary>
    private bool _isTapped;

    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    /// <summary>Whether it is the portal of an event, which has a richer look.</summary>
    private bool IsEvent => _event.SceneObject.ActiveSelf;

    /// <summary>The back button does nothing, as the player has to see what was paid for.</summary>
    public void HandleOnBackButtonPressed() { }

    /// <summary>Prepares the heroes' models on other threads while the blocks fall, so that the picture does not stop when one is revealed.</summary>
    /// <param name="isEvent">Whether it is the portal of an event.</param>
    /// <inheritdoc cref="Show"/>
    public void PrepareAndShowAsync(
        List<SummoningPortalReward> rewardsBeforeHeroUnlockConversion, List<SummoningPortalReward> rewardsAfterHeroUnlockConversion, bool isEvent, Action? onFinishedSequence)
    {
        // Uses the rewards before conversion, because a hero that the player already owns still
        // appears on the stage.
        if (Camera.CanRender) UnitArt.Prepare(rewardsBeforeHeroUnlockConversion.Where(it => it.BlockType == SummonBlockType.Unit).Select(it => UnitArt.Look(it.Reward.Id!)), isLarge: true);
        // Has to come before Show, which starts the sparks and the first block. Both ask IsEvent,
        // which reads this active state.
        _event.SceneObject.SetActive(isEvent);
        Show(rewardsBeforeHeroUnlockConversion, rewardsAfterHeroUnlockConversion, onFinishedSequence);
    }

    /// <param name="rewardsBeforeHeroUnlockConversion">The rewards as they were drawn, at least one.</param>
    /// <param name="rewardsAfterHeroUnlockConversion">The same rewards after heroes that the player already has were converted.</param>
    /// <param name="onFinishedSequence">Called at the end. The last reward stays on the stage until the screen is hidden.</param>
    public void Show(List<SummoningPortalReward> rewardsBeforeHeroUnlockConversion, List<SummoningPortalReward> rewardsAfterHeroUnlockConversion, Action? onFinishedSequence)
    {
        // An earlier sequence may have left a wait, a falling block or a reward card, which would
        // otherwise carry on into the new one.
        Clear();
        (_rewardsBeforeHeroUnlockConversion, _rewardsAfterHeroUnlockConversion, _onFinished) = (rewardsBeforeHeroUnlockConversion, rewardsAfterHeroUnlockConversion, onFinishedSequence);
        _shown = rewardsBeforeHeroUnlockConversion.ConvertAll(it => new LootReward { Reward = it.Reward });
        RewardKinds.Order(_shown.Select(it => it.Reward), Menus.Player);
        _currentBlockIndex = 0;
        _skipAll.SceneObject.SetActive(rewardsAfterHeroUnlockConversion.Count > 1);
        // Needs _shown from above, as a single reward has a layout of its own.
        Arrange();
        _stage.SceneObject.SetActive(true);
        BackButtonManager?.Register(this);
        ImmediatelyShow();
        SoundPlayer.Instance?.OnSummonWaterSequence();
        if (rewardsAfterHeroUnlockConversion.Count > 1) SoundPlayer.Instance?.OnSummonWaterSequence10Addon();
        // Clear does not stop the sparks, so those of an earlier summon are ended here.
        Stop(_sparks);
        _sparks = Run(LetSparksFly());
        ShowNextBlock();
    }

    /// <summary>Goes directly to a block, as if those before it had been opened.</summary>
    /// <param name="isOpen">Whether this block is opened as well.</param>
    internal void JumpTo(int index, bool isOpen)
    {
        // The index has to be within the list. The rewards before it appear as revealed, because
        // ShowNextBlock shows those up to index - 1.
        _currentBlockIndex = index;
        ShowNextBlock();
        if (isOpen) OpenCurrentBlock();
    }

    /// <summary>Opens the block, or shortens the reveal. Taps on a falling block only count when it is the only one: with several, a tap that hurries one reward must not open the next.</summary>
    public void HandleOnBlockerTapped()
    {
        // A block that has landed opens with any tap, a falling one only if it is alone. During
        // the reveal a tap merely sets the flag for GoOn, and not for a single reward, which keeps
        // its full time.
        if (CurrentStep == Step.WaitForOpening || CurrentStep == Step.Descending && _shown.Count == 1) OpenCurrentBlock();
        else if (CurrentStep == Step.Opening) _isTapped = _shown.Count > 1;
    }

    /// <summary>Skips the remaining blocks. New heroes are introduced afterwards.</summary>
    public void HandleOnSkipAllButtonTapped() => Finish();

    internal override void Make()
    {
        BuildCanvas(Order);
        Get<CanvasScaler>()!.WideReference = PageLayout.Wide;
        (ScreenVisibility.OverlayType, ScreenVisibility.BecomingDisabledPart) = (OverlayType.Opaque, "screen_visibility_summoningportal_uses_becomingdisabled");
        Shape.New<RectTransform>("Blocker", "", this).Stretch().Tap(HandleOnBlockerTapped);
        Shade("up", "night/80", this, 0, 1500);
        _low = Shade("down", "night/96", this);
        _scene = Shape.New<RectTransform>("Scene", "", this);
        _stage = PageStage.Open(_scene, Mood.Stage, _ambient);
        _event = Light("gold/50", _scene, Align.MiddleCenter, 0, 120, 1700, 1700, "rays").Spin(6);
        // Stays off until PrepareAndShowAsync is told that the portal belongs to an event.
        _event.SceneObject.SetActive(false);
        _stage.Look(new(0, 3.3f, -18.2f), new(0, 1.7f, 0), 21.5f, 0.75f);
        StageArt.Hall().Transform.SetParent(_stage.Transform, false);
        _stage.SceneObject.SetActive(false);
        _vignette = CameraVignette.Create(this);
        _flash = Light("white", this, Align.MiddleCenter, 0, 200, 1900, 1900);
        _prize = At(Shape.New<RectTransform>("Prize", "", _scene), Align.MiddleCenter, 0, 0, CardWidth, CardHeight);
        _ribbon = Ribbon("UI/NewHero_Title", "legendary", this, Align.UpperCenter, 0, -40, 420, 92);
        _name = Text("", "display", _scene, Align.LowerCenter, 0, 26, 900, 180, Align.MiddleCenter).Rim(8);
        _name.FontSize = 180;
        _title = Text("", "heading.center", _scene, Align.LowerCenter, 0, -26, 1000, 54, Align.MiddleCenter).Rim().In("gold+30");
        _below = At(RevealedRewards.Create(this, this), Align.LowerCenter, 0, 116, 1032, 300);
        _hint = Text("", "body.center", this, Align.LowerCenter, 0, 44, 900, 44, Align.MiddleCenter).In("muted+30");
        // Takes taps away from the decoration, so that they reach the blocker below it. Hit areas
        // are spared, as the blocker needs its own.
        foreach (var graphic in GetInChildren<Graphic>(inactive: true))
            if (graphic is not HitArea) graphic.RaycastTarget = false;
        // Made after the loop above, which would otherwise have made its graphics deaf to taps.
        _skipAll = At(Act("", "button.icon", this, HandleOnSkipAllButtonTapped, "fast"), Align.UpperRight, -24, -28, 108, 84).NameAtRest("UI/ChestScreen_ShowAll");
    }

    protected override void OnRectChanged() => Arrange();

    protected override void OnStartedHiding()
    {
        base.OnStartedHiding();
        Stop(_sparks);
        BackButtonManager?.Unregister(this);
        (CurrentStep, _onFinished) = (Step.Finished, null);
        // The step and the callback have been reset just before, so a screen hidden midway reports
        // no end, and what is still pending finds the sequence finished.
        Clear();
        _stage.SceneObject.SetActive(false);
    }

    // The screen behind has a stage of its own, so that this one is only active while it is visible.
    protected override void OnEnabledRenderingInternal() => _stage.SceneObject.SetActive(true);
    protected override void OnDisableRenderingInternal() => _stage.SceneObject.SetActive(false);

    private void Arrange()
    {
        // The size can change before Make has built the parts.
        if (_low == null) return;
        var (isWide, isSingle) = (PageLayout.IsWide, _shown.Count == 1);
        // The row of revealed rewards starts at 116 and is 300 high, so it ends at 416, and 470
        // keeps the scene clear of it. A single reward gets by with 150.
        _scene.Stretch(0, isSingle ? 150 : 470, 0, isWide ? 30 : 120);
        // The shade is given as the space above it: at a height of 1920 and with several rewards,
        // 1920 - 800 = 1120 stays free and the lowest 800 are dark. On a lower screen the limit of
        // 0 keeps it from reaching past the top.
        _low.Stretch(0, 0, 0, MathF.Max(0, RectTransform.Rect.Height - (isSingle ? 420 : 800)));
        _prize.LocalScale = new(isWide ? 0.9f : 1.15f);
        _name.RectTransform.LocalScale = new(isWide ? 0.7f : 1);
    }

    /// <summary>
    /// Empties the stage at the start of a summon, before each block and on hiding. It leaves the
    /// lists, the index and the sparks alone.
    /// </summary>
    private void Clear()
    {
        // A wait that is still pending would otherwise move on to another block by itself later.
        Stop(_wait);
        _wait = null;
        // Ended before the block is destroyed, since the tween moves that block.
        _drop?.Destroy();
        if (_block != null) Destroy(_block);
        _block = null;
        _stage.Show([]);
        // The reward card comes from a pool, so it is given back instead of being destroyed.
        ReturnAllTrackedInstancesToPool();
        _below.Clear();
        _ribbon.SceneObject.SetActive(false);
        _prize.SceneObject.SetActive(false);
        _flash.SceneObject.SetActive(false);
        _vignette.Intensity = 0;
        _name.Say("");
        _title.Say("");
        _hint.Say("");
    }

    private void ShowNextBlock()
    {
        Clear();
        (CurrentStep, _isTapped) = (Step.Descending, false);
        var (_, rarity, type) = _rewardsBeforeHeroUnlockConversion[_currentBlockIndex];
        ShowHall(rarity);
        // The first block has its own sound while it falls, and another one when it has landed.
        var isFirst = _currentBlockIndex == 0;
        if (isFirst) SoundPlayer.Instance?.OnSummonFirstBlockDescend();
        else SoundPlayer.Instance?.OnSummonBlockShow(rarity);
        // Shows the rewards up to the one before this block. For the first block that is -1, so
        // none is revealed yet.
        _below.Show(_shown, _currentBlockIndex - 1, GetPromised);
        var left = _shown.Count - _currentBlockIndex;
        // The number left includes this block. Of ten, those with index 0 to 8 leave 10 to 2 and
        // get the usual hint, and index 9 leaves 1 and is announced as the last. A single block
        // gets the usual hint as well.
        _hint.Say(left > 1 || _shown.Count == 1 ? "UI/ChestScreen_TapToOpen" : "UI/ChestScreen_TapForLast");
        _block = ThingArt.Model(type == SummonBlockType.Unit ? "block.hero" : "block", Theme.Color($"{rarity}".ToLowerInvariant()));
        var block = _block.Transform;
        block.SetParent(_stage.Transform, false);
        (block.LocalScale, block.LocalAngles, block.LocalPosition) = (new(BlockSize), new(0, 24, 0), new(0, Height, 0));
        // A child of the block, so that it falls with it and goes when it is opened.
        if (IsEvent && Camera.CanRender) EngineObject.Clone(EffectArt.LoadLasting("aura", Element.Holy, 1.2f), block).SetActive(true);
        // After the fall the block is squashed on landing, to 1.7 × 1.15 = 1.955 in width and 1.7
        // × 0.78 = 1.326 in height, and then springs back to 1.7.
        _drop = Tween.Chain(
            Tween.To(block, () => new Vector3(0, Height, 0), it => block.LocalPosition = it, Vector3.Zero, DropSeconds, Ease.CubicIn),
            Tween.To(block, () => new Vector3(BlockSize * 1.15f, BlockSize * 0.78f, BlockSize * 1.15f), it => block.LocalScale = it, new Vector3(BlockSize), 0.35f, Ease.BackOut));
        _drop.OnDone(() =>
        {
            // A single block can be opened while it falls. The step is then past Descending and
            // must not be set back to waiting.
            if (CurrentStep != Step.Descending) return;
            CurrentStep = Step.WaitForOpening;
            if (isFirst) SoundPlayer.Instance?.OnSummonBlockShow(rarity);
            // Heroes are announced whatever their rarity, other rewards only from Epic upwards.
            if (rarity >= Rarity.Epic || type == SummonBlockType.Unit) Promise(rarity);
        });
    }

    /// <summary>Before the blocks, a spark for each of them flies in, in the colour of its content.</summary>
    private IEnumerator LetSparksFly()
    {
        var (count, width) = (_rewardsBeforeHeroUnlockConversion.Count, RectTransform.Rect.Width * 0.7f);
        // Goes through a copy, because the loop pauses between sparks and a change to the list
        // meanwhile would break the enumeration.
        foreach (var (i, pull) in _rewardsBeforeHeroUnlockConversion.ToArray().Index())
        {
            SoundPlayer.Instance?.OnSummonSpark(pull.RarityToShow);
            var color = $"{pull.RarityToShow}+30".ToLowerInvariant();
            // Spreads the sparks evenly: of ten, the first is at -0.5 of the width and the last at
            // +0.5. A single one is put in the middle separately, as the formula would divide 0 by
            // 0.
            var spark = Light(color, this, Align.LowerCenter, count == 1 ? 0 : width * (i / (count - 1f) - 0.5f), 0, SparkSize, SparkSize * 2.4f);
            if (IsEvent) Sign("star", "gold+40", spark, Align.UpperCenter, 0, 0, SparkSize * 0.4f).RaycastTarget = false;
            spark.RaycastTarget = false;
            var (place, top) = (spark.RectTransform, RectTransform.Rect.Height);
            Tween.To(place, () => 0f, it => place.AnchoredPosition = place.AnchoredPosition.SetY(it), top, SparkSeconds, Ease.CubicIn).OnDone(() => Destroy(spark.SceneObject));
            yield return new WaitSeconds(BetweenSparks);
        }
        _sparks = null;
    }

    /// <summary>Lets a precious reward shine through its block while everything else becomes darker.</summary>
    private void Promise(Rarity rarity)
    {
        // Hangs on the block, so that the light disappears with it when it is opened. The block
        // exists here, since this runs only when one has just landed.
        if (Camera.CanRender) EngineObject.Clone(EffectArt.LoadLasting("column", PageStage.LightOf(rarity), 1.15f), _block!.Transform).SetActive(true);
        Tween.To(_vignette, () => _vignette.Intensity, it => _vignette.Intensity = it, 0.85f, 0.6f);
    }

    private void OpenCurrentBlock()
    {
        CurrentStep = Step.Opening;
        _vignette.Intensity = 0;
        _drop?.Destroy();
        if (_block != null) Destroy(_block);
        _block = null;
        // Both are read before the index moves on, because the rows below and GoOn need that of
        // the opened block.
        var (index, pull) = (_currentBlockIndex, _rewardsBeforeHeroUnlockConversion[_currentBlockIndex]);
        _currentBlockIndex++;
        SoundPlayer.Instance?.OnSummonBlockOpen(pull.BlockType);
        SoundPlayer.Instance?.OnSummonRewardRarityEffect(pull.RarityToShow);
        Flash(pull.RarityToShow);
        ReturnAllTrackedInstancesToPool();
        // Now includes this reward, which ShowNextBlock had still left out.
        _below.Show(_shown, index, GetPromised);
        _hint.Say("");
        // The hero that was drawn is shown in either case. The converted reward at the same index
        // only tells whether it is new or what the player gets instead.
        if (pull.BlockType == SummonBlockType.Unit) ShowHero(pull.Reward, _rewardsAfterHeroUnlockConversion[index].Reward, pull.RarityToShow);
        else ShowThing(pull);
        _wait = Run(GoOn(index));
    }

    private void ShowHero(Reward hero, Reward after, Rarity rarity)
    {
        _stage.Show(hero.Id!);
        _stage.Greet(rarity);
        _name.Say(KalnLocalization.Units.UnitShortNameTerm(hero.Id!));
        _name.Pop(0.1f, 1.6f);
        // If the conversion left the reward a hero, the player did not have it: the ribbon appears
        // and the title is that of the hero. Otherwise the title names the amount and kind of the
        // replacement.
        var isNew = after.Type == RewardType.Hero;
        _ribbon.SceneObject.SetActive(isNew);
        if (isNew) _ribbon.Pop(0.25f);
        if (isNew) _title.Say(KalnLocalization.Units.UnitTitleTerm(hero.Id!));
        else _title.Say("UI/Portal_Instead", ("REWARD", $"{Numbers.Write(after.Amount)} × {KalnLocalization.Ui.DropChanceRewardTitleTranslation(after, after.Amount, Menus.Player)}"));
    }

    private void ShowThing(SummoningPortalReward pull)
    {
        _prize.SceneObject.SetActive(true);
        // Tracked under this screen, which is how ReturnAllTrackedInstancesToPool finds the card
        // again.
        var card = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<KalnChestScreenRewardWidget>(CardWidth, CardHeight), _prize);
        At(card, Align.MiddleCenter, 0, 0, CardWidth, CardHeight).Show(new LootReward { Reward = pull.Reward }, pull.RarityToShow);
        var rect = card.RectTransform;
        Tween.To(card, () => 0.3f, it => rect.LocalScale = new(it, it, 1), 1f, Motion.Slow, Ease.BackOut);
    }

    /// <summary>The rarity that the block has shown. Many shards come out of a rarer block than few.</summary>
    private Rarity? GetPromised(int index) =>
        _rewardsBeforeHeroUnlockConversion[index] is var pull && pull.Reward.IsResourceReward(ResourceCategory.Shards) ? pull.RarityToShow : null;

    private void Flash(Rarity rarity)
    {
        _flash.SceneObject.SetActive(true);
        var color = Theme.Color($"{rarity}+40".ToLowerInvariant());
        // Fades from full to nothing and is then switched off, so that no invisible picture of
        // this size stays active.
        Tween.To(_flash, () => 1f, it => _flash.Color = color.WithAlpha(it), 0f, 0.6f, Ease.CubicOut).OnDone(() => _flash.SceneObject.SetActive(false));
    }

    private void ShowHall(Rarity rarity)
    {
        // The others are switched off first, so that the halls of two rarities never stand in the
        // same place.
        foreach (var (_, other) in _halls) other.SetActive(false);
        if (!_halls.TryGetValue(rarity, out var hall))
        {
            _halls[rarity] = hall = new("Hall");
            hall.Transform.SetParent(_stage.Transform, false);
            var color = Theme.Color($"{rarity}".ToLowerInvariant());
            // Both parts hang under one object, so that a single call shows or hides the whole
            // hall.
            foreach (var part in (ReadOnlySpan<SceneObject>)[PlaceArt.Sanctum(color.Dark(0.75f), color.Dark(0.35f), color.Light(0.15f)), StageArt.Podium(color)])
                part.Transform.SetParent(hall.Transform, false);
        }
        hall.SetActive(true);
    }

    /// <summary>A tap shortens the time for each reward, but not to nothing.</summary>
    private IEnumerator GoOn(int index)
    {
        // The flag is read anew at each check: a tap after 0.1 seconds ends the wait at 0.25, one
        // after 0.5 ends it at once, and without a tap it lasts 1 second.
        yield return new WaitForSecondsSkippable(elapsed => elapsed >= (_isTapped ? LockedSeconds : TimelinePauseTime));
        // Forgotten before going on, since ShowNextBlock calls Clear, which would otherwise stop
        // this very routine while it is still running.
        _wait = null;
        // The rest is passed as a callback because the screen that introduces a hero may come in
        // between and take as long as the player likes.
        ShowUnitUnlockIfNecessary(index, () =>
        {
            // The player may have skipped the rest meanwhile.
            if (CurrentStep != Step.Opening) return;
            // Of ten rewards, index 8 leads to another block and index 9 to the end.
            if (index < _rewardsBeforeHeroUnlockConversion.Count - 1)
            {
                SoundPlayer.Instance?.OnSummonPlateTurn();
                ShowNextBlock();
            }
            else Finish();
        });
    }

    private void ShowUnitUnlockIfNecessary(int index, Action onFinish)
    {
        var (reward, units) = (_rewardsAfterHeroUnlockConversion[index].Reward, Menus.Player.UnitProgression);
        // Looks at the converted reward, as shards can also leave a hero waiting to be introduced.
        // For other rewards the id is not used as that of a hero.
        var isAboutHero = reward.Type == RewardType.Hero || reward.IsResourceReward(ResourceCategory.Shards);
        // With nobody to introduce, the sequence goes on at once, without opening another screen.
        if (!isAboutHero || !units.IsPendingUnlock(reward.Id!, ResourceCategory.PendingHeroUnlocks)) onFinish();
        else
            ViewCommandExecutor.ShowUnlockUnitScreen(
                new([new ShowUnlockUnitScreenCommand.UnitInfo { Unit = units.GetUnit(reward.Id!) }]), onFinish, checkForCampaignUnlock: true);
    }

    private void Finish()
    {
        // Reached after the last reward and from the skip button. This check makes the second call
        // do nothing, so the end is reported only once.
        if (CurrentStep == Step.Finished) return;
        // Set before the callback, so that a GoOn still waiting behind a hero's introduction finds
        // the step changed and stops.
        CurrentStep = Step.Finished;
        Stop(_wait);
        _wait = null;
        _drop?.Destroy();
        _skipAll.SceneObject.SetActive(false);
        _hint.Say("");
        // Taken out of the field before it is called. If the callback starts another summon, the
        // one stored by that Show is not erased afterwards.
        var onFinished = _onFinished;
        _onFinished = null;
        onFinished?.Invoke();
    }
}
