namespace KalnMeta;

/// <summary>What the device tells about itself.</summary>
public interface IDeviceData;
