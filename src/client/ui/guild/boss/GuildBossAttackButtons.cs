/*
 * Shows a button to attack and one to drop a bomb, and explains with a flyout why either can't be
 * used. Create builds the row once, and Show then sets the enemy and the callbacks that do the
 * actual attack or bombing. ShowTokens compares what is possible now with what was last drawn, and
 * runs from Show, once a second from OnFrame, and after a tap on the bomb. The two small classes
 * at the top supply the icons and the tooltip for the costs on the buttons.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed class GuildBossTokenWidgetVisuals() : ATokenWidgetVisuals("GuildBossBattleTokens", "guildBoss", it => it.GuildBossBattleTokenSprite)
{
    public override void HandleOnBattleTokensTapped(SceneObject button) => TooltipManager?.ShowTitleDescription(button, ArrowPosition.Down, KalnLocalization.Tooltips.GuildBossBattleTokens_Info);
}

/// <summary>
/// The function given to the base class yields no sprite for bombs, so the icon is supplied by the
/// overrides below.
/// </summary>
public sealed class GuildBossBombWidgetVisuals() : ATokenWidgetVisuals("GuildBossBombTokens", "", _ => null)
{
    public override Sprite? GetTokenSprite() => Theme.Icon("atom");
    public override (Sprite Sprite, Color Color) Sign => (GetTokenSprite()!, Theme.Color("gold"));
}

/// <summary>The buttons to attack the guild's boss or one of its guards, and to drop a bomb, which takes no time. Each costs tokens of its own.</summary>
public sealed class GuildBossAttackButtons : Behaviour
{
    /// <summary>
    /// OnFrame runs far more often than tokens can matter, so this lets the check through only when
    /// it is due.
    /// </summary>
    private readonly IntervalScheduler _everySecond = new(1);
    private const string Flyout = "UI/GuildBossBattleBriefingPopup_", Defeated = $"{Flyout}BattleAndBombButton_BossAlreadyDefeated_Flyout",
        Offline = "UI/Generic_NotConnection_Flyout", OutOfTokens = $"{Flyout}BattleButton_OutOfBattleTokens_Flyout", OutOfBombs = $"{Flyout}BombButton_OutOfBombTokens_Flyout";

    private MenuSystems _menus = null!;
    private CostButton _attack = null!, _bomb = null!;
    private TextLabel _damage = null!;
    private OnlineOfflineButton _start = null!;
    private GuildBossEncounterModel? _encounter;
    private Func<GuildBossAttackResult>? _onAttack;
    private Func<OnBombPressedResult>? _onBomb;
    private Action _onBombFell = null!;
    private Func<bool>? _isTooEarly;
    /// <summary>
    /// What the buttons were last drawn for. Null means not drawn for this enemy yet and forces the
    /// next ShowTokens to draw.
    /// </summary>
    private (bool CanAttack, bool CanBomb)? _shown;

    private IGuildBossProgression Boss => _menus.Player.guildBossProgression;

    /// <param name="onBombFell">Called to show the bomb's effect on the boss.</param>
    /// <param name="isTooEarly">Tells whether a tap comes too early after the page has changed and was meant for something else.</param>
    public static GuildBossAttackButtons Create(EngineObject parent, MenuSystems menus, Action onBombFell, Func<bool>? isTooEarly = null)
    {
        var row = Row(parent);
        var it = row.SceneObject.Add<GuildBossAttackButtons>();
        (it._menus, it._onBombFell, it._isTooEarly) = (menus, onBombFell, isTooEarly);
        // The action is empty because the tap is handled by the OnlineOfflineButton that is put on
        // the same button below. An action here would run in addition to it.
        it._attack = CostButton.Create("UI/GuildBoss_Attack", "button.primary", row, () => { }).Grow();
        it._attack.Breathe(0.012f);
        // The reason is worked out by a function at the time it is needed, since the enemy and the
        // tokens aren't known yet while the buttons are built.
        it._attack.TellWhyNot(() => it.WhyNot(it.Boss.BattleTokens, OutOfTokens));
        it._start = OnlineOfflineButton.On(it._attack.Get<Button>()!);
        it._start.Init(it.HandleOnStartBattleTapped, menus.FlyoutManager);
        it._bomb = CostButton.Create("UI/GuildBoss_Bomb", "button.danger", row, it.HandleOnDealBombDamagePressed, width: 450);
        it._bomb.SceneObject.Add<AsksAgain>().Term = "UI/GuildBoss_Bomb_Again";
        it._damage = it._bomb.AddNote();
        it._bomb.TellAtRest(() => menus.TooltipManager?.ShowTitleDescription(it._bomb.SceneObject, ArrowPosition.Up, (title, text) =>
        {
            title.Show("UI/GuildBossBombTokens_Tooltip_Headline");
            text.Show("UI/GuildBossBombTokens_Tooltip_Description");
        })).TellWhyNot(() => it.WhyNot(it.Boss.BombTokens, OutOfBombs));
        return it;
    }

    /// <param name="words">The term on the button to attack.</param>
    public void Show(GuildBossEncounterModel encounter, Func<GuildBossAttackResult> onAttack, Func<OnBombPressedResult> onBomb, bool isOnlineOnly, string words = "UI/GuildBoss_Attack")
    {
        (_encounter, _onAttack, _onBomb, _shown) = (encounter, onAttack, onBomb, null);
        _attack.Words.Say(words);
        _start.Show(isOnlineOnly);
        // Without a range the note on the bomb is hidden, so a reused row doesn't keep the numbers
        // of an earlier enemy.
        var range = Boss.GetMinMaxBombDamage();
        _damage.SceneObject.SetActive(range != null);
        if (range is var (min, max)) _damage.Say(label => KalnLocalization.GuildBoss.GuildBossBattleBriefingPopup_BombButtonDamageRange(label, min, max));
        // Has to come after _encounter is set and _shown is cleared; otherwise equal values for
        // the previous enemy would skip the drawing.
        ShowTokens();
    }

    public void Hide() => _start.Hide();

    /// <summary>Updates the buttons, which are grey without a token and when the enemy is defeated.</summary>
    public void ShowTokens()
    {
        // Frames may pass before the first Show, when there is no enemy to check.
        if (_encounter == null) return;
        // A defeated enemy turns both buttons grey whatever tokens are left: with 0 health and two
        // bomb tokens, now is (false, false).
        var isAlive = _encounter.RemainingHP > 0;
        (bool, bool) now = (isAlive && Boss.BattleTokens.CanSpendDefaultAmount(), isAlive && Boss.BombTokens.CanSpendDefaultAmount());
        // Comparing with null is never equal, so the first call after Show always draws. Later
        // calls end here until one of the two values changes.
        if (now == _shown) return;
        _shown = now;
        // The check is passed as a method, not as its present result, so the cost can ask again
        // later.
        _attack.Show(Cost.BattleToken(new GuildBossTokenWidgetVisuals(), Boss.BattleTokens.CanSpendDefaultAmount));
        _attack.Look(now.Item1 ? "button.primary" : "button.off");
        _bomb.Show(Cost.BattleToken(new GuildBossBombWidgetVisuals(), Boss.BombTokens.CanSpendDefaultAmount));
        _bomb.Look(now.Item2 ? "button.danger" : "button.off");
        // Follows the look of the button, so the second question is switched off along with the
        // red colour.
        _bomb.Get<AsksAgain>()!.Enabled = now.Item2;
    }

    protected override void OnFrame()
    {
        if (_everySecond.IsScheduled()) ShowTokens();
    }

    /// <summary>
    /// Defeat is checked before the tokens, so a dead enemy is given as the reason even when tokens
    /// are missing too. Null means that nothing stands in the way.
    /// </summary>
    private string? WhyNot(IGuildBossBattleTokenProgression tokens, string outOfThem) => _encounter is not { RemainingHP: > 0 } ? Defeated : tokens.CanSpendDefaultAmount() ? null : outOfThem;

    private void HandleOnStartBattleTapped(bool success)
    {
        // Without _isTooEarly no tap counts as too early. The attack callback runs only if the
        // earlier conditions hold, and its result becomes a flyout only when it names a reason.
        if (success && _isTooEarly?.Invoke() != true && _onAttack?.Invoke() is { } result) Tell(_attack, WhyNot(result));
    }

    /// <summary>The term for the reason why there is no attack; null when there is one.</summary>
    internal static string? WhyNot(GuildBossAttackResult result) => result switch
    {
        GuildBossAttackResult.Offline => Offline, GuildBossAttackResult.BossIsDefeated => Defeated, GuildBossAttackResult.OutOfBattleTokens => OutOfTokens, _ => null,
    };

    private void HandleOnDealBombDamagePressed()
    {
        if (_isTooEarly?.Invoke() == true) return;
        // Has to be read before the callback, which may lower the health of the same encounter;
        // the damage is the difference between the two.
        var health = _encounter?.RemainingHP ?? 0;
        var result = _onBomb?.Invoke();
        Tell(_bomb, result switch
        {
            OnBombPressedResult.Offline => Offline,
            OnBombPressedResult.BossIsDefeated => Defeated,
            OnBombPressedResult.OutOfBombTokens => OutOfBombs,
            _ => null,
        });
        // Draws the spent token or the defeat at once instead of up to a second later.
        ShowTokens();
        // A missing callback gives null, which also ends here, so sound and effect follow only a
        // bomb that was dropped.
        if (result != OnBombPressedResult.DropBomb) return;
        SoundPlayer.Instance?.OnGuildBossBombExplode();
        _onBombFell();
        // With 500 health before and 380 after, the message says 120. If the health hasn't gone
        // down there is no message, though the effect has been shown.
        if (health - (_encounter?.RemainingHP ?? 0) is > 0 and var damage) _menus.FlyoutManager?.ShowGenericMessage(text => text.Show("UI/GuildBoss_Bomb_Fell", ("DAMAGE", Numbers.Write(damage))), _bomb.SceneObject);
    }

    /// <summary>
    /// A null term means success or no known reason, and then nothing is shown.
    /// </summary>
    private void Tell(Component source, string? flyout)
    {
        if (flyout != null) _menus.FlyoutManager?.ShowGenericMessage(flyout, source.SceneObject);
    }
}
