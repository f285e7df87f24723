using Engine;
using Engine.Views;
using KalnMeta;

namespace KalnClient;

/// <summary>The result of a battle in a special game mode. It hides itself before it continues, and celebrates all heroes who have risen in level at the same time.</summary>
public abstract class ModeEndScreen : EndScreen
{
    protected Action _onScreenClosed = null!, _onRetry = null!;
    protected LevelUpEffect? _levelUpEffect;
    private readonly IntervalScheduler _everySecond = new(1);
    private (Button Button, TextLabel Cost, Func<bool> HasToken)? _next;

    public override bool IsPopup => true;

    public void HandleOnContinueTapped() => Leave(_onScreenClosed);

    /// <summary>The name of the picture for level-ups that all portraits share; null if each portrait has its own effect.</summary>
    protected virtual string? LevelUpTextureName => null;

    protected void InitMode(
        GuiId guiId, ILiveEventsProgression? liveEvents, IHeroReleaseEventProgression? heroReleaseEvent, IBattlePassProgression? battlePass, IFeatureUnlocker? featureUnlocker)
    {
        GuiId = guiId;
        if (LevelUpTextureName is { } name) _levelUpEffect ??= new(this, name);
        InitLiveEvents(liveEvents, heroReleaseEvent, battlePass, featureUnlocker);
    }

    /// <summary>Clears the screen for a new result.</summary>
    protected void Begin(Action onScreenClosed, Action? onRetry)
    {
        (_onScreenClosed, _onRetry) = (onScreenClosed, onRetry!);
        _levelUpEffect?.Prepare();
        ReturnAllTrackedInstancesToPool();
    }

    protected override BattleEndUnitPortrait AddPortrait(RectTransform? container = null)
    {
        var portrait = base.AddPortrait(container);
        if (_levelUpEffect != null) portrait.SetLevelUpPicture(_levelUpEffect.Picture);
        return portrait;
    }

    protected void ShowLoot(IEnumerable<LootReward> rewards) => NoLootReceivedText.SetActive(AddRewards(rewards) == 0);

    protected void EnterXp<T>(Action goOn) where T : UpdateXpState
    {
        var state = ExitPreviousAndGetState<T>();
        state.Init(_unitPortraits, _hasAnyUnitLevelUp, AnimateXpProgressSoundEffects, _levelUpEffect, allAtOnce: true);
        state.Enter(goOn);
    }

    /// <summary>Hides the screen and runs the action.</summary>
    private void Leave(Action action)
    {
        Hide();
        action?.Invoke();
    }

    /// <summary>Adds the button for a further battle, which continues with the damage dealt so far. Without a token a tap only explains what is missing.</summary>
    protected void BuildNextBattle(ATokenWidgetVisuals token, Func<bool> hasToken, Action onTap)
    {
        var button = BuildButton("Retry", "button", "UI/BattleEndScreen_PlayAgain", onTap, out _);
        button.TellAtRest(() =>
        {
            if (!hasToken()) TooltipManager.ShowDescription(button.SceneObject, ArrowPosition.Down, text => text.Show("UI/NotEnoughResources_HintAttempts"));
        });
        _next = (button, Cost(button, KalnClient.Cost.BattleToken(token)), hasToken);
        ShowCost(_next.Value.Cost, 1);
    }

    protected void OfferNextBattle(bool isOffered)
    {
        _next?.Button.SceneObject.SetActive(isOffered);
        ShowWhetherThereIsAToken();
    }

    /// <summary>Updates the button for the next battle, because a token may arrive while the screen is open.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        if (_next?.Button.SceneObject.ActiveSelf == true && _everySecond.IsScheduled()) ShowWhetherThereIsAToken();
    }

    private void ShowWhetherThereIsAToken()
    {
        if (_next is not var (button, cost, hasToken)) return;
        var isReady = hasToken();
        button.Style(isReady ? "button" : "button.off");
        button.GetInChildren<Localize>(inactive: true)[0].Label.Color = Theme.Color(isReady ? "text" : "muted");
        cost.Color = Theme.Color(isReady ? "white" : "enemy+35");
    }

    /// <summary>Starts the next battle without hiding the result. If the battle turns out to be impossible, the player still needs the screen's other button.</summary>
    protected void Retry() => _onRetry?.Invoke();

    protected void Explain(SceneObject anchor, string titleTerm, string descriptionTerm) => TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Down, (title, description) =>
    {
        title.Show(titleTerm);
        description.Show(descriptionTerm);
    });

    protected override void HideInternal()
    {
        (_onScreenClosed, _onRetry) = (null!, null!);
        base.HideInternal();
        _levelUpEffect?.Release();
    }
}
