using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>For those who have no token left for a hero's event: all of them for gems, or one for a video, where there are any. It goes when the next token comes.</summary>
public sealed class LinearHeroEventRefill : Behaviour
{
    internal const float Height = 112;

    private readonly IntervalScheduler _everySecond = new(1);
    private MenuSystems _menus = null!;
    private Action _onRefilled = null!;
    private CostButton _gems = null!;
    private Button _video = null!;

    private ILinearHeroEventBattleTokenProgression Tokens => _menus.Player.LinearHeroEventProgression.GetBattleTokenProgression();

    /// <param name="onRefilled">There is a token again.</param>
    public static LinearHeroEventRefill Create(EngineObject parent, MenuSystems? menus, Action onRefilled)
    {
        var row = Row(parent, 16);
        var it = row.SceneObject.Add<LinearHeroEventRefill>();
        (it._menus, it._onRefilled) = (menus!, onRefilled);
        var commands = menus!.viewCommandExecutor;
        it._gems = CostButton.Create("UI/LinearHeroEvent_Refill", "button.info", row, () => commands.ShowRefillLinearHeroEventTokensWithGemsConfirmationPopup(onRefilled), height: Height).Grow();
        it._video = Act("UI/OutOfStaminaPopup_Video", "button.green", row, () => commands.ExecuteAdRefillLinearHeroEventToken(it._video.Transform.Position, onRefilled), "play");
        it._video.SceneObject.Add<AdsButton>().Init(menus.Player.adsProgression);
        return it;
    }

    /// <param name="isRunning">Afterwards there is nothing to fight for.</param>
    public void Show(bool isRunning)
    {
        SceneObject.SetActive(isRunning && !Tokens.CanSpendDefaultAmount());
        _gems.Show(Cost.Of(ResourceType.gems, Tokens.ResourceCostToRefillAllTokens(), Tokens.CanAffordTokenRefillWithResource));
        _video.Get<AdsButton>()!.Show(Tokens.IsAllowedToWatchAdToRefillToken());
    }

    protected override void OnFrame()
    {
        if (_everySecond.IsScheduled() && Tokens.CanSpendDefaultAmount()) _onRefilled();
    }
}
