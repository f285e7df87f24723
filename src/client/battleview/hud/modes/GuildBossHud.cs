using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The boss's health, the damage in this battle, and the remaining rounds.</summary>
public sealed class GuildBossHud : GameModeScreen
{
    /// <summary>The share of an upright window's height in which the display covers the far end of the board, where guards stand on high ground.</summary>
    public const float CoveredShare = 0.12f;

    /// <summary>The height of the display above the board in a wide window, in units of the interface.</summary>
    public const float Height = 140;

    /// <summary>The display is higher than usual, because the guards of a boss are few and need only one row of portraits.</summary>
    private new const float Top = -232;

    protected override float Uppermost => Top + 8;

    /// <summary>The group of the boss's picture.</summary>
    public const string ASSET_BUNDLE_GROUP = "GuildBossHud";

    internal GameObjectFromAssetBundle BossPortrait = null!;
    internal TextLabel RemainingRoundsText = null!;
    internal Localize TurnsLeftText = null!;
    internal UIPunchAnimation RemainingRoundsAnimation = null!;
    internal GuildBossIngameHealthBar HealthBar = null!;
    private int _healthAtBeginningOfBattle, _currentRemainingRounds = -1, _remainingHp;
    private bool _hasBegun;

    /// <summary>The boss's health as a text, for the unit info bar that replaces this display.</summary>
    internal string? HealthInWords => _remainingHp <= 0 ? null : HudTexts.Get("UI/GuildBoss_HealthLeft", ("AMOUNT", Numbers.Write(_remainingHp)));

    public void Init()
    {
        UpdateRemainingRounds(-1);
        HealthBar.Init(TooltipManager);
    }

    public void Show(string bossUnitIdWithoutLevel, int remainingRounds, int maxHp, int remainingHp)
    {
        SetHidden(false);
        _healthAtBeginningOfBattle = _remainingHp = remainingHp;
        HealthBar.Show(maxHp, remainingHp, damageDealt: 0, showFullHealth: false);
        LoadPortrait(bossUnitIdWithoutLevel);
        UpdateRemainingRounds(remainingRounds);
        _hasBegun = false;
    }

    public void UpdateRemainingRounds(int rounds)
    {
        if (rounds != _currentRemainingRounds)
        {
            RemainingRoundsAnimation.Trigger();
            SoundPlayer.Instance?.OnGuildBossTurnCounter();
        }
        (_currentRemainingRounds, _hasBegun) = (rounds, true);
        RemainingRoundsText.Text = $"{rounds}";
        KalnLocalization.GuildBoss.GuildBossEnemyHud_Turns(TurnsLeftText, rounds);
    }

    public void UpdateRemainingHealth(int remainingHp)
    {
        var healed = remainingHp - _remainingHp;
        _remainingHp = remainingHp;
        HealthBar.UpdateHealth(_healthAtBeginningOfBattle - remainingHp);
        // Explains why the player's damage goes down. Before the first round the boss is only set to its remaining health.
        if (healed > 0 && _hasBegun) FlyoutManager?.ShowGenericMessage(text => text.Show("UI/GuildBoss_Healed", ("AMOUNT", Numbers.Write(healed))), HealthBar.SceneObject);
    }

    public void LoadPortrait(string bossUnitId) => BossPortrait.Show(GuildBossLook.Epic(bossUnitId), ASSET_BUNDLE_GROUP);

    protected override void Build()
    {
        GuiId = GuiId.GuildBossHud;
        (RemainingRoundsText, TurnsLeftText, RemainingRoundsAnimation) = Rounds(Place, Align.UpperRight, -24, Top + 8);
        var card = Panel("card.enemy", Place, Align.UpperLeft, 24, Top, 860, 116);
        BossPortrait = At(Shape.New<RectTransform>("Boss", "", card), Align.MiddleLeft, 10, 0, 96, 96).SceneObject.Add<GameObjectFromAssetBundle>();
        BossPortrait.Container = Shape.New<RectTransform>("Picture", "", BossPortrait).Stretch().Transform;
        Shape.New<Image>("Frame", "frame.enemy", BossPortrait).Stretch(-3, -3, -3, -3);
        HealthBar = GuildBossIngameHealthBar.Create(card, 710);
        At(HealthBar, Align.MiddleRight, -16, 0, 710, 60);
    }
}
