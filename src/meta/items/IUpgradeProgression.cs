namespace KalnMeta;

/// <summary>Materials of rank upgrades.</summary>
public interface IUpgradeProgression;
