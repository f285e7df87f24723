/*
 * Posts a fixed sound event for each kind of hero progress; subclasses can override every method.
 */
namespace KalnClient;

// Heroes who learn
public partial class SoundPlayer
{
    public virtual void OnUpgradeApplied() => Post("upgradeApplied");
    public virtual void OnXPBookApply() => Post("xpBookApply");
    public virtual void OnXPBookApplyLevelUp() => Post("xpBookApplyLevelup");
    public virtual void OnHeroRankUp() => Post("heroRankUpJingle");
}
