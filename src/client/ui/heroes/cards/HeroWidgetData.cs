using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>What the card of a unit shows. A list keeps it while the card itself shows another entry.</summary>
public sealed class HeroWidgetData
{
    public IUnitModel? unitModel;
    public Action<HeroWidgetData, IUnitModel>? onHeroTapped;

    /// <summary>A mouse rests on the card.</summary>
    public Action<IUnitModel>? onRested;
    public ButtonSoundGlobalConfigType buttonSoundType = ButtonSoundGlobalConfigType.Tooltip;

    /// <summary>How much about the unit can become better.</summary>
    public bool showGreenDot;

    /// <summary>Somebody who can be won is not shown as locked.</summary>
    public bool isRewardPreview;

    /// <summary>The dot tells of this upgrade only.</summary>
    public string? showGreenDotForUpgradeId;
    public CustomGreenDotData? customGreenDot;
    public Sprite? unitSprite;
    public bool showShardsAmount;

    /// <summary>How far the unit is from being recruited, or from its next star.</summary>
    public bool showUnlockProgressBar;

    /// <summary>While an event brings the unit, its shards count.</summary>
    public bool considerEventShards;

    /// <summary>Lights a unit that nothing can make better within this rarity.</summary>
    public UnitRarity? showMaxedOutEffectIfMaxedOut;
    public bool isMachineOfWar;
    public (int Maximum, int Remaining)? Health;
    public List<MachineOfWarEventEnhancementType>? MowEnhancements;
    public HeroWidget.Options Options;

    /// <summary>The card that shows it now.</summary>
    internal HeroWidget? Widget;

    public bool IsSelectionVisible { get; set; }

    public void SetSelectionVisibility(bool isVisible)
    {
        IsSelectionVisible = isVisible;
        Bound?.SetSelectionVisibility(isVisible);
    }

    public void UpdateHealth(int remainingHealth, bool animate, bool updateDeathState)
    {
        Bound?.UpdateHealth(remainingHealth, animate);
        if (remainingHealth > 0 && updateDeathState) Bound?.LoadDeath(false);
    }

    public void UpdateHealthPreview(int remainingHealth, bool animate, bool updateDeathState)
    {
        Bound?.UpdateHealthPreview(remainingHealth, animate);
        if (updateDeathState) Bound?.LoadDeath(remainingHealth == 0);
    }

    public void HandleOnHeroTapped(IUnitModel unit) => onHeroTapped?.Invoke(this, unit);

    private HeroWidget? Bound => Widget == null ? null : Widget;
}

/// <summary>Whoever shows a card can say what its dot tells.</summary>
public sealed record CustomGreenDotData(Func<ImprovementState> GetImprovementState, Func<bool> ShowNumber);
