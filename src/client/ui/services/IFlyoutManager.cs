using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Shows short messages that rise from a point of the interface or the board.</summary>
public interface IFlyoutManager
{
    /// <summary>Sets the camera through which points of the board are seen.</summary>
    void SetupBattle(Camera mainCamera);
    void ShowGenericMessage(Action<Localize> localizeAction, SceneObject source);
    void ShowGenericMessage(Action<Localize> localizeAction, Vector3 worldPositionSource);
    void ShowGenericMessage(string messageTerm, Vector3 worldPositionSource);
    void ShowGenericMessage(string messageTerm, SceneObject source);
    void ShowGenericNonLocaMessage(string message, SceneObject source);
    void ShowCheatOverrideMessage(Action onFinish);
    void ShowAbilityError(IBrokenTargetingRule brokenRule, Vector3 worldPositionSource, bool forHudUi);
    void ShowDeepstrikeOntoPowerUp(Vector3 worldPositionSource);
    void ShowSelectEnemy(Vector3 worldPositionSource);
    void ShowSelectFriend(Vector3 worldPositionSource);
    void ShowNoTargetsInfRange(Vector3 worldPositionSource, bool forHudUi);
    void ShowNobodyToStrike(Vector3 worldPositionSource);
    void ShowFriendAgain(Vector3 worldPositionSource);
    void ShowCannotGo(Vector3 worldPositionSource, CannotGo why);
    void ShowCannotStrike(Vector3 worldPositionSource, CannotStrike why, bool isOtherTileMarked = false);
    void ShowNoTargetsOnBoard(Vector3 worldPositionSource, bool forHudUi);
    void ShowNoActionsLeft(Vector3 worldPositionSource);
    void ShowEnemyTurn(Vector3 worldPositionSource);

    /// <summary>Lets the answers to taps fade, because they no longer hold.</summary>
    void EndAnswers();
    void ShowResource(ResourceType resourceType, int amount, Vector3 worldPositionSource);

    /// <param name="thrown">Returns how far the unit has been thrown off its place, where the number follows it; null once it has gone.</param>
    void ShowHpAndArmorAndShieldChange(
        int healthDamage, int armorDamage, int shieldDamage, Vector3 worldPositionSource, bool wasBlocked, bool wasEvaded, bool wasWoundedBeforeHeal,
        DamageType? armorType, bool isFriend = true, Func<Vector3?>? thrown = null);

    /// <summary>Whether damage is being shown, so that the player may still be reading it.</summary>
    bool IsShowingDamage { get; }
    void ShowCriticalAttack(Vector3 worldPositionSource);
    void ShowOverkillAttack(Vector3 worldPositionSource);
    void ShowFled(Vector3 worldPositionSource);
    void ShowExecuted(Vector3 worldPositionSource);
    void ShowMissed(Vector3 worldPositionSource);

    /// <param name="drunkPctGained">How much more drunk the unit is; 0 shows nothing.</param>
    void ShowRefill(int drunkPctGained, Vector3 worldPositionSource);

    /// <summary>Shows the icon and name of an ability that a unit uses.</summary>
    /// <param name="owner">The unit that the message follows.</param>
    void ShowAbility(Vector3 worldPositionSource, string abilityId, bool isActive, Transform? owner = null);
    void ShowEffectLevelIncreased(Vector3 worldPositionSource, EffectType effect, int amount);
    void ShowEffectLevelDecreased(Vector3 worldPositionSource, EffectType effect, int amount);
    void ShowAmmoReductionFlyout(Vector3 position, int cost);
    void ShowGenericBattleMessage(Action<Localize> localizeAction, Vector3 worldPositionSource);
    void ShowGenericBattleMessage(Action<Localize> localizeAction, SceneObject source);
    void ShowPowerUpFlyout(TriggeredAbilityType powerUp, bool isOfUse, Vector3 worldPositionSource);
    void ShowWalkingOnTileWithEffectFlyout(EffectType effectType, Vector3 worldPositionSource);
}

/// <summary>Why a hero did not go to a tile.</summary>
public enum CannotGo { Far, Taken, Moved }

/// <summary>
/// Why a hero does not attack an enemy: the hero has attacked already, none is chosen, an enemy beside the hero prevents shooting, another enemy taunts the hero, or the chosen tile is too far away, has no clear view, or can't be used for another reason.
/// </summary>
public enum CannotStrike { Again, NoHero, Crowded, CrowdedThere, Taunted, NotBeside, FarThere, HiddenThere, NotThere }
