namespace KalnClient.Tests;

public class EndpointsTests
{
    /// <summary>Nobody types a scheme. A server on this machine has no certificate, and to all others nothing goes in the clear unless somebody asks for it.</summary>
    [Theory]
    [InlineData("localhost:8080", "http://localhost:8080/appstart", "localhost_8080")]
    [InlineData("127.0.0.1:8080/", "http://127.0.0.1:8080/appstart", "127.0.0.1_8080")]
    [InlineData("[::1]:8080", "http://[::1]:8080/appstart", "___1__8080")]
    [InlineData("https://localhost:8080", "https://localhost:8080/appstart", "localhost_8080")]
    [InlineData("192.168.0.5:8080", "https://192.168.0.5:8080/appstart", "192.168.0.5_8080")]
    [InlineData("localhost.example.org", "https://localhost.example.org/appstart", "localhost.example.org")]
    public void AnAddressWithoutASchemeIsUnderstood(string address, string asked, string name)
    {
        var environment = EnvironmentData.For(address);
        Assert.Equal((asked, name), (new KalnServiceEndpointData(environment).AppStart, environment.EnvironmentName));
    }
}
