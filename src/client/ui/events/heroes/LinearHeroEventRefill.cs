using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// Offers new tokens for a hero's event to players who have none left: all of them for gems, or one for a video where there are any. It disappears when the next token comes or the event ends.
/// </summary>
public sealed class LinearHeroEventRefill : Behaviour
{
    internal const float Height = 112;

    private readonly IntervalScheduler _everySecond = new(1);
    private MenuSystems _menus = null!;
    private Action _onChanged = null!;
    private CostButton _gems = null!;
    private Button _video = null!;

    private ILinearHeroEventProgression Event => _menus.Player.LinearHeroEventProgression;
    private ILinearHeroEventBattleTokenProgression Tokens => Event.GetBattleTokenProgression();

    /// <summary>Whether the offer is shown. After the event there are no battles to fight.</summary>
    private bool IsNeeded => Event.IsCurrentEventActive() && !Tokens.CanSpendDefaultAmount();

    /// <param name="onChanged">Called when there is a token again or the event has ended.</param>
    public static LinearHeroEventRefill Create(EngineObject parent, MenuSystems? menus, Action onChanged)
    {
        var row = Row(parent, 16);
        var it = row.SceneObject.Add<LinearHeroEventRefill>();
        (it._menus, it._onChanged) = (menus!, onChanged);
        var commands = menus!.viewCommandExecutor;
        it._gems = CostButton.Create("UI/LinearHeroEvent_Refill", "button.info", row, () => commands.ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(onChanged), height: Height).Grow();
        it._video = Act("UI/OutOfStaminaPopup_Video", "button.green", row, () => commands.ExecuteAdRefillLinearHeroEventToken(it._video.Transform, onChanged), "play");
        it._video.SceneObject.Add<AdsButton>().Init(menus.Player.adsProgression);
        return it;
    }

    public void Show()
    {
        SceneObject.SetActive(IsNeeded);
        _gems.Show(Cost.Of(ResourceType.gems, Tokens.ResourceCostToRefillAllTokens(), Tokens.CanAffordTokenRefillWithResource));
        _video.Get<AdsButton>()!.Show(Tokens.IsAllowedToWatchAdToRefillToken());
    }

    protected override void OnFrame()
    {
        if (_everySecond.IsScheduled() && !IsNeeded) _onChanged();
    }
}
