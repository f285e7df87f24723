/*
 * Posts a named jingle for each of these events; the methods are virtual, so a subclass can
 * replace them.
 */
namespace KalnClient;

// Heroes who join and rise
public partial class SoundPlayer
{
    public virtual void OnHeroUnlock() => Post("heroUnlockJingle");
    public virtual void OnHeroPromote() => Post("heroPromoteJingle");
    public virtual void OnHeroAscend() => Post("heroAscendJingle");
    public virtual void OnPowerLevelUp() => Post("powerLevelUpJingle");
}
